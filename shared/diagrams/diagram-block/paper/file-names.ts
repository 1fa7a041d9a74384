/** The title as part of a file's name; nothing for one without Latin letters or digits, which would be all underscores. */
const safeTitle = (title: string | undefined): string | undefined =>
  title && /[a-z\d]/i.test(title) ? title.replace(/[^a-z\d]/gi, '_').toLowerCase() : undefined

/** "harbour_plan_diagram_dark.png", or "diagram_dark.png" without a title. */
export const pictureName = (title: string | undefined, theme?: 'light' | 'dark'): string =>
  `${[safeTitle(title), 'diagram', theme].filter(Boolean).join('_')}.png`

export const fileName = (title: string | undefined, extension: string): string =>
  `${safeTitle(title) ?? 'diagram'}.${extension}`
