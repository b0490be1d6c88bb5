/** Which folder may import which. */
const pureDomain = '^renderer/domain/(rules|contracts|formats|results|course|generated)/';

/**
 * Each folder may import only the folders to its left in this list. Add a new folder to its line, at the right
 * position.
 */
const floors = {
  renderer:
    'domain ui data tabs grids event-design participants passings devices race-operations results screens shell',
  backend:
    'storage messages accounts timing participants readmodels archives cloud readers simulation resolvers server',
  cloud:
    'server user-pool accounts proxy graphql notifications devices cameras connections events hosted-sign-in judges listings publication reference-imports screens sync-activity',
  main: 'bridge shell screens diagnostics files watchdog window accounts updates connector requests',
};

/** Tests may import anything. */
const tests = '\\.test\\.tsx?$';

function floorRules([top, line]) {
  const folders = line.split(' ');
  const upwards = folders.slice(0, -1).map((folder, index) => ({
    name: `${top}-${folder}-imports-only-to-its-left`,
    severity: 'error',
    from: { path: `^${top}/${folder}/`, pathNot: tests },
    to: { path: `^${top}/(${folders.slice(index + 1).join('|')})/` },
  }));
  const withoutPlace = {
    name: `every-folder-of-${top}-has-a-floor`,
    severity: 'error',
    from: {},
    to: { path: `^${top}/[^/]+/`, pathNot: `^${top}/(${folders.join('|')}|generated|schema|testing)/` },
  };
  return [...upwards, withoutPlace];
}

module.exports = {
  forbidden: [
    {
      name: 'no-circles',
      severity: 'error',
      from: { pathNot: '/generated/' },
      to: { circular: true, viaOnly: { pathNot: '/generated/' } },
    },
    {
      name: 'pure-domain-stands-alone',
      severity: 'error',
      from: { path: pureDomain, pathNot: '\\.test\\.ts$' },
      to: { pathNot: pureDomain },
    },
    {
      name: 'page-imports-only-types-of-other-processes',
      severity: 'error',
      from: { path: '^(renderer|screens)/', pathNot: '\\.test\\.tsx?$' },
      to: { path: '^(main|backend|cloud)/', dependencyTypesNot: ['type-only'] },
    },
    {
      name: 'other-processes-share-only-plain-functions',
      severity: 'error',
      from: { path: '^(main|backend|cloud)/' },
      to: { path: '^(renderer|screens)/', pathNot: pureDomain },
    },
    {
      name: 'processes-do-not-import-each-other',
      severity: 'error',
      from: { path: '^(main|backend|cloud)/', pathNot: '\\.test\\.ts$' },
      to: { path: '^(main|backend|cloud)/', pathNot: '^$1/', dependencyTypesNot: ['type-only'] },
    },
    ...Object.entries(floors).flatMap(floorRules),
    {
      name: 'only-the-window-layer-knows-the-browser-driver',
      severity: 'error',
      from: { path: '^(main|renderer|backend|cloud|screens)/', pathNot: '^main/shell/' },
      to: { path: 'node_modules/playwright-core' },
    },
    {
      name: 'no-unresolved',
      severity: 'error',
      from: { pathNot: '/generated/' },
      to: { couldNotResolve: true },
    },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    exclude: { path: '(^|/)(dist|\\.cache)/' },
    tsConfig: { fileName: 'tsconfig.json' },
    tsPreCompilationDeps: true,
    enhancedResolveOptions: {
      extensions: ['.ts', '.tsx', '.js', '.mjs', '.cjs', '.json', '.css'],
      exportsFields: ['exports'],
      conditionNames: ['import', 'require', 'node', 'default', 'types'],
    },
  },
};
