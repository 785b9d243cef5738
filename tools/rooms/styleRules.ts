import { importsOf, type Sources, targetOf } from './importRules';

/** All stylesheets share one page, so a class that two of them define gets the look of whichever loads last. */
export function styleFaults(sheets: Sources): string[] {
  const owners = new Map<string, string>();
  return [...sheets].flatMap(([path, text]) =>
    definedClasses(text).flatMap((name) => {
      const owner = owners.get(name) ?? path;
      owners.set(name, owner);
      return owner === path ? [] : `${path}: ".${name}" is already defined in ${owner}`;
    }),
  );
}

/** A component whose look arrives with another one loses it as soon as that one is loaded later, or not at all. */
export function borrowedStyles(scripts: Sources, sheets: Sources): string[] {
  const owners = new Map([...sheets].flatMap(([path, text]) => definedClasses(text).map((name) => [name, path])));
  const imports = new Map(
    [...scripts].map(([path, text]) => [
      path,
      importsOf(text).flatMap(({ specifier, typeOnly, lazy }) => (typeOnly || lazy ? [] : targetOf(path, specifier))),
    ]),
  );
  return [...scripts].flatMap(([path, text]) => {
    const needed = new Set(usedClasses(text).flatMap((name) => owners.get(name) ?? []));
    if (needed.size === 0) return [];
    const loaded = new Set([path]);
    // A set's loop also visits what is added on the way.
    for (const script of loaded) for (const target of imports.get(script) ?? []) loaded.add(target);
    const missing = [...needed].filter((sheet) => !GLOBAL_SHEETS.test(sheet) && !loaded.has(`${sheet}.css`));
    return missing.map((sheet) => `${path}: import the stylesheet whose classes it uses, ${sheet}.css`);
  });
}

/** Those that the start page itself loads. */
const GLOBAL_SHEETS = /^ui\/styles\//;

function definedClasses(sheet: string): string[] {
  return [...sheet.matchAll(/^\.([\w-]+)(?= \{|,)/gm)].flatMap(([, name]) => name ?? []);
}

/** What stands in texts of a `className`, however it is put together. */
function usedClasses(script: string): string[] {
  const values = script.matchAll(/className=(?:"([^"]*)"|\{((?:[^{}]|\{[^{}]*\})*)\})/g);
  return [...values].flatMap(([, plain, expression = '']) => {
    const texts = plain === undefined ? [...expression.matchAll(/(['"`])(.*?)\1/g)].map(([, , text]) => text) : [plain];
    return texts.join(' ').split(/\s+/);
  });
}
