/** The shapes in which a value that is still to come can be shown. */
export const KIND_LOADING_SLUGS = [
  'card',
  'list',
  'table',
  'timeline',
  'chart',
  'deck',
  'flashcards',
  'quiz',
  'notes',
  'form',
  'media',
  'stat-grid',
  'document',
  'diagram',
  'chat',
  'gallery',
  'kanban',
  'tree',
  'code',
  'map',
  'progress',
  'minimal',
  'generic',
] as const

export type KindLoadingSlug = (typeof KIND_LOADING_SLUGS)[number]

export const isKindLoadingSlug = (word: unknown): word is KindLoadingSlug =>
  (KIND_LOADING_SLUGS as readonly unknown[]).includes(word)
