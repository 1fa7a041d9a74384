import { foldAccents } from '@quendal/kit/fold-accents'

/** The title as part of a file's name; nothing for one without Latin letters or digits, which would be all underscores. */
function safeTitle(title = ''): string | undefined {
  const letters = foldAccents(title)
  return /[a-z\d]/.test(letters) ? letters.replace(/[^a-z\d]/g, '_') : undefined
}

/** "harbour_plan_diagram_dark.png", or "diagram_dark.png" without a title. */
export const pictureName = (title: string | undefined, theme?: 'light' | 'dark'): string =>
  `${[safeTitle(title), 'diagram', theme].filter(Boolean).join('_')}.png`

export const fileName = (title: string | undefined, extension: string): string =>
  `${safeTitle(title) ?? 'diagram'}.${extension}`
