/** All stylesheets share one page, so a class that two of them define gets the look of whichever loads last. */
export function styleFaults(sheets: ReadonlyMap<string, string>): string[] {
  const owners = new Map<string, string>();
  return [...sheets].flatMap(([path, text]) =>
    [...text.matchAll(/^\.[\w-]+(?= \{|,)/gm)].flatMap(([name]) => {
      const owner = owners.get(name) ?? path;
      owners.set(name, owner);
      return owner === path ? [] : `${path}: "${name}" is already defined in ${owner}`;
    }),
  );
}
