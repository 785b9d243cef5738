import { join } from 'node:path';
import { defineConfig, mergeConfig, type Plugin } from 'vite';
import application from '../../../vite.config.ts';

/** The application as it is built for people, except that the coach's shell comes with the workbench beside it. */
export default defineConfig((environment) =>
  mergeConfig(application(environment), {
    plugins: [shellWithWorkbench()],
    build: { assetsDir: 'assets/workbench' },
  }),
);

function shellWithWorkbench(): Plugin {
  return {
    name: 'shell-with-workbench',
    enforce: 'pre',
    resolveId: (source, importer) =>
      source.endsWith('/CoachShell') && importer?.endsWith('/src/app/CoachApp.tsx')
        ? join(import.meta.dirname, 'CoachShell.tsx')
        : null,
  };
}
