/** The order of the folders of `src/`, lowest first. A folder imports only from lower lines, never from its own. */
export const FLOORS: readonly (readonly string[])[] = [
  ['core'],
  ['model'],
  ['state', 'ui'],
  ['persistence'],
  ['people', 'export', 'help', 'illustrations', 'animation'],
  ['exercises'],
  ['body', 'money', 'chat'],
  ['workouts'],
  ['programs', 'schedule'],
  ['clients'],
  ['dashboard', 'settings'],
  ['client-app'],
  ['app'],
];

/** The text of every script by its path below `src/`, without the ending: `money/PaymentForm`. */
export type Sources = ReadonlyMap<string, string>;

interface Import {
  readonly specifier: string;
  readonly typeOnly: boolean;
  /** Loaded when it is first needed. */
  readonly lazy: boolean;
}

/** One line for each broken rule. */
export function importFaults(sources: Sources): string[] {
  const imports = new Map([...sources].map(([path, text]) => [path, importsOf(text)]));
  return [...[...imports].flatMap(([path, list]) => orderFaults(path, list)), ...storeInClientApp(imports)];
}

function orderFaults(path: string, imports: readonly Import[]): string[] {
  const room = roomOf(path);
  if (floorOf(room) < 0) return [`${path}: "${room}" has no place in the order of folders`];
  return imports.flatMap(({ specifier }) => {
    if (specifier.startsWith('../')) return `${path}: import "${specifier}" by @/…, so that its folder can be seen`;
    if (room === 'model' && /^react(-dom)?(\/|$)/.test(specifier)) return `${path}: rules know no React`;
    const target = specifier.startsWith('@/') ? roomOf(specifier.slice(2)) : room;
    return target === room || floorOf(target) < floorOf(room) ? [] : `${path}: "${specifier}" is not below "${room}"`;
  });
}

/** The client has no store: a hook of it would throw there, and would add the whole reducer to his script. */
function storeInClientApp(imports: ReadonlyMap<string, readonly Import[]>): string[] {
  const own = [...imports.keys()].filter((path) => roomOf(path) === 'client-app' && !path.endsWith('.test'));
  const routes = new Map(own.map((path) => [path, path]));
  const faults: string[] = [];
  // A map's loop also visits what is added on the way.
  for (const [path, route] of routes) {
    for (const { specifier, typeOnly } of imports.get(path) ?? []) {
      const target = targetOf(path, specifier);
      if (!imports.has(target) || (typeOnly && roomOf(path) !== 'client-app')) continue;
      if (roomOf(target) === 'state') faults.push(`${route} → ${target}: the client's application has no store`);
      else if (!typeOnly && !routes.has(target)) routes.set(target, `${route} → ${target}`);
    }
  }
  return faults;
}

/** The path below `src/` of what a script imports from there. */
export function targetOf(path: string, specifier: string): string {
  return specifier.replace(/^@\//, '').replace(/^\.\//, path.replace(/[^/]*$/, ''));
}

export function importsOf(text: string): Import[] {
  const statements = text.matchAll(/^(?:import|export) (type )?(?:[^;'=]*? from )?'([^']+)';|\bimport\(\s*'([^']+)'/gm);
  return [...statements].map(([, type, fixed, lazy]) => ({
    specifier: fixed ?? lazy ?? '',
    typeOnly: Boolean(type),
    lazy: fixed === undefined,
  }));
}

const roomOf = (path: string) => path.split('/')[0] ?? '';
const floorOf = (room: string) => FLOORS.findIndex((rooms) => rooms.includes(room));
