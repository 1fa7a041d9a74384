import { wholeStart } from '@quendal/kit/whole-characters'
import type { DocumentSettings } from './document-settings'

/** As much of a title as a file's name and a window's title bar have room for. */
const LONGEST_TITLE = 120

/**
 * The settings without texts that no page shows. Files would keep them in their details, and whoever sends the file on
 * never sees what goes along.
 */
export function withSeenTexts(settings: DocumentSettings): DocumentSettings {
  if (settings.cover) return settings
  const { title, subtitle, author, date, ...rest } = settings
  const templates = [settings.header, settings.footer].flatMap((line) => Object.values(line ?? {}))
  const isSeen = (name: string) => templates.some((template) => template.toLowerCase().includes(`{${name}}`))
  return {
    ...rest,
    ...(title && { title: isSeen('title') ? title : wholeStart(title, LONGEST_TITLE) }),
    ...(subtitle && isSeen('subtitle') && { subtitle }),
    ...(author && isSeen('author') && { author }),
    ...(date && isSeen('date') && { date }),
  }
}
