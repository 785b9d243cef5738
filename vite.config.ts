/*
 * Checks the settings for the chosen mode before handing Vite its configuration, so a missing one
 * stops the command with a message. Defaults reach the application through process.env, not
 * through the returned object.
 */
import react from '@vitejs/plugin-react';
import { defineConfig, loadEnv } from 'vite';
import { buildFileList } from './tools/buildFileList.ts';
import { defaultSettings, missingSettingMessage } from './tools/buildSettings.ts';
import { preloadCoachApp } from './tools/preloadCoachApp.ts';
import { stylesAfterSplash } from './tools/stylesAfterSplash.ts';

export default defineConfig(({ mode }) => {
  const settings = loadEnv(mode, import.meta.dirname);
  const missing = missingSettingMessage(settings);
  if (missing) throw new Error(missing);
  // Vite reads the environment again after this function returns, and process.env wins over the
  // .env files there. An empty value counts as unset, so `NAME=` in a file also gets the default.
  for (const [name, value] of Object.entries(defaultSettings())) if (!settings[name]) process.env[name] = value;

  return {
    plugins: [react(), stylesAfterSplash(), preloadCoachApp(), buildFileList()],
    resolve: { tsconfigPaths: true },
    // Only index.html is built; kit.html and gallery.html exist on the development server alone.
    build: {
      license: { fileName: 'licenses.txt' },
      reportCompressedSize: false,
      rolldownOptions: { checks: { pluginTimings: false } },
    },
    server: {
      watch: { ignored: ['**/.cache/**', '**/.data/**'] },
      fs: { deny: ['.env', '.env.*', '.npmrc', '*.{crt,pem}', '**/.git/**', '**/.data/**'] },
    },
  };
});
