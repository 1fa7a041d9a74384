// Icons of a font that no page of ours has: the renderer would write their names.
import { mapBodyLines } from './front-matter'

const NAME = String.raw`\bfa[a-z]?:fa-([\w-]+)`
const BEHIND_WORDS = new RegExp(String.raw`(?<=[^\s"'[({|>])\s+${NAME}`, 'g')
const BEFORE_WORDS = new RegExp(String.raw`${NAME}\s+(?=[^\s"'\])}|])`, 'g')
const ALONE = new RegExp(NAME, 'g')

/** A label that is only an icon gets the word for it. */
export const withoutIconNames = (source: string): string =>
  mapBodyLines(source, (line) =>
    line
      .replace(BEHIND_WORDS, '')
      .replace(BEFORE_WORDS, '')
      .replace(ALONE, (_, name: string) => name.replaceAll('-', ' ')),
  )

/** The icon of a branch stands on a line of its own. */
export const withoutBranchIcons = (source: string): string =>
  mapBodyLines(source, (line) => (/^\s*::icon\([^()]*\)\s*$/.test(line) ? '' : line))
