import { isThematicBreak } from '@quendal/rich-content/thematic-break'
import { openingTag } from './elements'
import type { SkinClasses } from './skins'

const HEAVY = /^ {0,3}# *={3,} *$/
const NOT_INDENTED = /^ {0,3}\S/

/** Lines across the page. There are no underlined headings, so a line of dashes is one too. */
export const renderRules = (text: string, { hr }: SkinClasses): string =>
  text
    .split('\n')
    .map((line) => {
      if (HEAVY.test(line)) return openingTag('hr', `${hr} orvek-hr-heavy`.trim())
      if (!NOT_INDENTED.test(line) || !isThematicBreak(line)) return line
      return openingTag('hr', line.trimStart().startsWith('*') ? `${hr} orvek-hr-accent`.trim() : hr)
    })
    .join('\n')
