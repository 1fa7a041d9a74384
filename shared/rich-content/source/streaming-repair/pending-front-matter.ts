import { areProperties, isFrontMatterOpen, isPropertyLine } from '../front-matter/split-front-matter'
import type { RepairHandler } from './places'

const MARKER_SO_FAR = /^(?:-{1,3}|\+{1,3})$/
const KEY_SO_FAR = /^[\p{L}\p{N}_"'-]*$/u

function holdsOnlyProperties(text: string): boolean {
  const format = text.startsWith('+') ? 'toml' : 'yaml'
  const [, ...lines] = text.split('\n')
  return areProperties(
    lines,
    format,
    (line, index) => isPropertyLine(line, format) || (index === lines.length - 1 && KEY_SO_FAR.test(line)),
  )
}

/** Properties on top of a text show once their block is closed, and never as a rule with words below it. */
export const pendingFrontMatter: RepairHandler = {
  name: 'orvek-pending-frontmatter',
  priority: 0,
  handle: (text) => (MARKER_SO_FAR.test(text) || (isFrontMatterOpen(text) && holdsOnlyProperties(text)) ? '' : text),
}
