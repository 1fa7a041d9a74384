import { openingTag } from './elements'
import { isBlockPlaceholder } from './placeholders'
import type { SkinClasses } from './skins'
import { startsWithBlockTag } from './tags'

const ITEM = /^(\s*)(?:(\d+)[.)]|[*+-])\s+(?=\S)/
const TASK = /^\[([ xX])\]\s+/
interface OpenList {
  readonly type: 'ul' | 'ol'
  readonly indent: number
  /** An item of the list around it is open until it ends. */
  readonly isInItem: boolean
}

interface OpenItem {
  /** Where its text starts in its line. */
  readonly column: number
  hasBlankBelow: boolean
}

const indentOf = (line: string) => line.length - line.trimStart().length

/** The text with its lists as HTML. Each tag of a list stands on a line of its own, or begins one. */
export function renderListItems(text: string, skin: SkinClasses): string {
  const written: string[] = []
  const lists: OpenList[] = []
  let item: OpenItem | undefined

  function closeItem() {
    if (item) written.push('</li>')
    item = undefined
  }
  function closeList() {
    closeItem()
    const list = lists.pop()
    written.push(`</${list?.type}>`)
    if (list?.isInItem) written.push('</li>')
  }
  /** A list begins with the number of its first item, since code between two steps parts them. */
  function openList(type: OpenList['type'], indent: number, start: number) {
    const name = lists.length > 0 ? (`${type}Nested` as const) : type
    written.push(openingTag(type, skin[name], { start: type === 'ol' && start !== 1 ? start : undefined }))
    lists.push({ type, indent, isInItem: item !== undefined })
  }

  for (const line of text.split('\n')) {
    const [opener, blanks = '', number] = ITEM.exec(line) ?? []
    const trimmed = line.trim()
    if (opener !== undefined) {
      const indent = blanks.length
      const type = number === undefined ? 'ul' : 'ol'
      const isDeeper = lists.length > 0 && indent > (lists.at(-1)?.indent ?? 0)
      if (!isDeeper) {
        while ((lists.at(-1)?.indent ?? 0) > indent) closeList()
        if (lists.at(-1)?.indent === indent) closeItem()
        if (lists.at(-1)?.indent === indent && lists.at(-1)?.type !== type) closeList()
      }
      if (lists.at(-1)?.indent !== indent) openList(type, indent, Number(number))
      item = { column: opener.length, hasBlankBelow: false }
      written.push(itemOf(line.slice(opener.length), skin))
    } else if (trimmed === '') {
      if (item) item.hasBlankBelow = true
      written.push(line)
    } else if (item && !startsWithBlockTag(trimmed) && !isBlockPlaceholder(trimmed) && joins(item, line)) {
      // Right below its item a line goes on with its words. Behind a blank one it is a paragraph of the item.
      const words = line.trimStart()
      written.push(item.hasBlankBelow ? words : goneOn(written.pop() ?? '', words))
    } else {
      while (lists.length > 0) closeList()
      written.push(line)
    }
  }
  while (lists.length > 0) closeList()
  return written.join('\n')
}

/** Two blanks at the end of a line keep what follows on a line of its own, such as the choices below a question. */
const goneOn = (before: string, words: string) => `${before.trimEnd()}${before.endsWith('  ') ? '<br>' : ' '}${words}`

const joins = ({ column, hasBlankBelow }: OpenItem, line: string) => !hasBlankBelow || indentOf(line) >= column

function itemOf(text: string, skin: SkinClasses): string {
  const state = TASK.exec(text)
  if (!state) return openingTag('li', skin.li) + text
  const box = openingTag('span', state[1] === ' ' ? 'orvek-task-box' : 'orvek-task-box is-checked', {
    'aria-hidden': 'true',
  })
  return `${openingTag('li', `${skin.li} orvek-task-item`.trim())}${box}</span>${text.slice(state[0].length)}`
}
