/**
 * The packages of `shared/`, from the ground up. A package imports only those before it; `npm run check` holds them to
 * it. Two packages that need each other share a third thing, which moves below both.
 */
export const PACKAGES = [
  'settings',
  'kit',
  'icons',
  'design-system',
  'diff',
  'auth',
  'backend',
  'data',
  'workbook',
  'records',
  'rich-content',
  'print',
  'intelligence',
  'code-runtime',
  'diagrams',
  'agents-ui',
  'records-ui',
  'data-table',
  'artifacts',
  'applets',
] as const

/**
 * The families of the largest packages, likewise from the ground up: each is a folder, and imports only itself and those
 * before it. Files beside the families have no place in the order.
 */
export const FAMILIES: Readonly<Partial<Record<(typeof PACKAGES)[number], readonly string[]>>> = {
  kit: [
    'values', // reads, compares and keeps values of any kind, and tells of their changes
    'texts', // letters, digits, quotes and scripts, whatever the text says
    'formats', // numbers, money, dates and names, as people write and read them
    'pages', // what a page has: its window, address, storage and media, and hooks for its components
    'timing', // waits, time limits, and long work that leaves the page time to answer
    'input', // presses, the keyboard, and the actions that they start
    'failures', // what went wrong, in words for people
    'notices', // what a page tells or asks people above everything else
    'loading', // code that comes only when it is needed
    'copies-files-links', // what people take out of the application, or bring into it
  ],
  'data-table': [
    'rules', // what follows from rows, columns and questions: plain functions
    'model', // what a table is told, knows and holds, without its looks
    'table', // its rows, cells and heads
    'around', // what stands around them: tools, views, drill, footer, opened records
    'board', // all of it together
    'host', // what tables get from the application: menus, copying, charts
  ],
  'rich-content': [
    'source', // what stands in a text: fences, tables, values, tags
    'figures', // charts and diagrams as their texts describe them
    'host', // what the page around gives
    'kinds', // what is known of the kinds of values
    'blocks', // what all blocks share: header, menu, failures, state
    'media',
    'canvas',
    'artifacts', // their types, and the fields by which people change them
    'copy',
    'variables',
    'code',
    'html', // pages, and the frames in which they are kept apart
    'markdown',
    'json',
    'renderer', // chooses the view of each block, and frames it
  ],
}

/**
 * Sometimes a package or family has to draw what a later one brings. It then loads that by a lazy import in one of these
 * files, which so list all that is taken from above.
 */
export const LATE_PARTS = ['shared/rich-content/late-parts.ts', 'shared/rich-content/artifacts/loaders.ts']
