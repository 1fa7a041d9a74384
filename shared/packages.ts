/**
 * The packages of `shared/`, from the ground up. A package imports only those before it; `npm run check` holds them to
 * it. Two packages that need each other share a third thing, which moves below both.
 *
 * Sometimes a package has to draw what a later one brings. It then loads that by a lazy import in a file of
 * `LATE_PARTS`, which so list all that it takes from above.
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

export const LATE_PARTS = ['shared/rich-content/late-parts.ts', 'shared/rich-content/artifacts/loaders.ts']
