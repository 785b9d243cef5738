import { appearanceCss } from './appearanceCss';
import { type AppearanceOverrides, isEmptyAppearance } from './appearanceOverrides';
import './fontPairs.css';

const STYLE_ID = 'coach-appearance';

/** Installs the overrides on the page. The style element exists exactly while there are any. */
export function applyAppearance(overrides: AppearanceOverrides, themeIsDark: boolean): void {
  const installed = document.getElementById(STYLE_ID);
  if (isEmptyAppearance(overrides)) {
    installed?.remove();
    return;
  }
  const style = installed ?? document.head.appendChild(document.createElement('style'));
  style.id = STYLE_ID;
  style.textContent = appearanceCss(overrides, themeIsDark);
}
