/** The arrows between the folders: who may import whom. */
const pureDomain = '^renderer/domain/(rules|formats|results|generated)/';
const screenFolders = '^renderer/(event-design|participants|devices|race-operations|results|screens)/';

module.exports = {
  forbidden: [
    {
      name: 'no-circles',
      severity: 'error',
      from: {},
      to: { circular: true, viaOnly: { dependencyTypesNot: ['type-only'] } },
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
    {
      name: 'nothing-below-imports-a-screen',
      severity: 'error',
      from: { path: '^renderer/(domain|data|grids)/' },
      to: { path: screenFolders },
    },
    {
      name: 'shell-opens-screens-through-its-routers',
      severity: 'error',
      from: {
        path: '^renderer/shell/',
        pathNot:
          '(PageRoutes|AppRoot|HomePage|EventWorkspace|MainSection|TabPanel|TabContent|SideDrawer|QuickActionsMenu|StatusFooter)',
      },
      to: { path: screenFolders, dependencyTypesNot: ['type-only'] },
    },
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
