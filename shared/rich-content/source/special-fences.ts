/** Languages whose fences are drawn rather than shown as code. */
export const SPECIAL_FENCES: ReadonlySet<string> = new Set([
  'mermaid',
  'svg',
  'chart',
  'map',
  'stats',
  'diff',
  'html',
  'react',
  'orvek',
])
