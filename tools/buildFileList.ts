import { createHash } from 'node:crypto';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

/** The PDF reader is as large as all the rest, and few ever attach a PDF. */
const ONLY_ON_DEMAND = /pdfjs-dist/;
/** The folders of `public/` whose pictures the coach's screens show. */
const PICTURE_FOLDERS = ['/', '/body-composition/', '/holiday/', '/measurements/', '/roles/'];
const PICTURE = /\.(svg|png|jpg)$/;

/**
 * Writes the names of the build's files into one more file, which the start page names. The service worker learns from
 * it what it must never prune (`all`) and what a coach needs to open every screen without a network (`ahead`).
 */
export function buildFileList(): Plugin {
  return {
    name: 'build-file-list',
    apply: 'build',
    // Last, when the start page is written and the scripts that held nothing but a stylesheet are dropped.
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const files = Object.values(bundle);
        const isAhead = (file: (typeof files)[number]) =>
          file.type === 'chunk'
            ? !file.moduleIds.some((id) => ONLY_ON_DEMAND.test(id))
            : file.fileName.endsWith('.css') || PICTURE.test(file.fileName);
        const paths = (list: typeof files) => list.map(({ fileName }) => `/${fileName}`);
        const pictures = PICTURE_FOLDERS.flatMap((folder) =>
          readdirSync(join(this.environment.config.publicDir, folder)).map((name) => folder + name),
        ).filter((path) => PICTURE.test(path));
        const source = JSON.stringify({ all: paths(files), ahead: [...paths(files.filter(isAhead)), ...pictures] });
        const listName = `assets/files-${createHash('sha256').update(source).digest('hex').slice(0, 10)}.json`;
        this.emitFile({ type: 'asset', fileName: listName, source });
        const page = bundle['index.html'];
        if (page?.type !== 'asset') throw new Error('The build has no start page');
        page.source = String(page.source).replace(
          '</head>',
          `  <meta name="kestrova-files" content="/${listName}" />\n  </head>`,
        );
      },
    },
  };
}
