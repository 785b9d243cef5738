import type { Plugin } from 'vite';

const STYLESHEET_LINK = /<link rel="stylesheet"[^>]*>/g;

/**
 * Moves the built stylesheets from the head to the end of the body. In the head, a stylesheet that hangs would hold
 * back the splash and the stuck-load guard. The application's script waits for its styles in either place.
 */
export function stylesAfterSplash(): Plugin {
  return {
    name: 'styles-after-splash',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html) {
        const links = html.match(STYLESHEET_LINK) ?? [];
        return html.replace(STYLESHEET_LINK, '').replace('</body>', `${links.join('')}</body>`);
      },
    },
  };
}
