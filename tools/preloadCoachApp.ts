import type { Plugin } from 'vite';

const COACH_APP = /\/src\/app\/CoachApp\.tsx$/;

/**
 * The coach's code is kept out of the entry, which everybody loads. Asked for by the entry, it would start to come only
 * when the entry has come and run; so on the device of a signed-in coach the page asks for both at once.
 */
export function preloadCoachApp(): Plugin {
  return {
    name: 'preload-coach-app',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
        const coachApp = chunks.find(({ moduleIds }) => moduleIds.some((id) => COACH_APP.test(id)));
        if (!coachApp) throw new Error("The build has no file with the coach's application");

        // A set's loop also visits what is added on the way.
        const files = new Set([coachApp.fileName]);
        for (const name of files) {
          const chunk = chunks.find(({ fileName }) => fileName === name);
          for (const needed of [...(chunk?.imports ?? []), ...(chunk?.viteMetadata?.importedCss ?? [])])
            files.add(needed);
        }
        const missing = [...files].filter((name) => !html.includes(name));
        return [{ tag: 'script', injectTo: 'head', children: preloadScript(missing) }];
      },
    },
  };
}

/** Runs before any module, so it reads the stored session and the boot answers by their bare keys. */
function preloadScript(files: readonly string[]): string {
  return `try {
  const stored = (key) => JSON.parse(localStorage.getItem('kestrova:' + key));
  if (stored('boot-answers:v1::v2::' + stored('auth-session:v1')?.userId)?.coachRole) {
    for (const file of ${JSON.stringify(files)}) {
      const kind = file.endsWith('.css') ? { rel: 'preload', as: 'style' } : { rel: 'modulepreload' };
      document.head.append(Object.assign(document.createElement('link'), kind, { crossOrigin: '', href: '/' + file }));
    }
  }
} catch {}`;
}
