/**
 * Libraries that only workers import, where a development server doesn't look for any. One that it finds late, it bundles
 * then, and loads the page again.
 */
export const WORKER_LIBRARIES = [
  'mermaid',
  '@shikijs/stream',
  'shiki/core',
  'shiki/engine/javascript',
  'shiki/themes/dark-plus.mjs',
  'shiki/themes/light-plus.mjs',
  'shiki/themes/github-dark.mjs',
  'shiki/themes/github-light.mjs',
]
