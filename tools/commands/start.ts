import { join } from 'node:path';
import { claimDataFolder } from '../../backend/local/dataFolder';
import { embeddedSettings } from '../buildSettings';
import { buildSiteIfChanged } from '../buildSite';
import { readServeOptions, serveUntilStopped } from '../serve';

const options = readServeOptions(4173);
const claim = await claimDataFolder(options.folder);
// The build carries the data folder's key, so that is where it is kept.
const site = join(options.folder, 'site');
const [, data] = await Promise.all([
  buildSiteIfChanged(site, embeddedSettings(claim.keys.publishableKey)),
  claim.open(),
]);
await serveUntilStopped(data, { ...options, site });
