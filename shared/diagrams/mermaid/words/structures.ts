import type { WordedBox, WordedFigure, WordedLink } from '../../boxes-in-words'
import { labelWords } from './label-words'

const NAME = String.raw`("[^"]+"|\[\*\]|[\p{L}\p{N}_](?:[\p{L}\p{N}_.~]|-(?=[\p{L}\p{N}]))*)`
const COUNT = String.raw`\s*(?:"([^"]*)"\s*)?`
/** `-->` between states, `<|--` between classes, `||--o{` between tables. */
const ARROW = String.raw`((?:[<|*}()]|o(?=[-.|{]))*)(?:--|\.\.)((?:[>|*{()]|o(?=[\s{|"]))*)`
const LINK = new RegExp(String.raw`^${NAME}${COUNT}${ARROW}${COUNT}${NAME}(?:\s*:(.*))?$`, 'u')
const BOX = new RegExp(
  String.raw`^(?:state\s+|class\s+)?${NAME}(?:\s+as\s+([\w-]+)|\s*\["?([^\]"]*)"?\])?\s*(\{)?$`,
  'u',
)
const SAID = new RegExp(String.raw`^${NAME}\s*:\s*(.+)$`, 'u')
const NOTE = /^note\s+(?:right|left)\s+of\s+([^:\s]+)\s*(?::\s*(.*))?$/i
const SETTING = /^(?:style|classDef|cssClass|click|link|callback|direction|hide|scale|namespace)\s|^-{2,}$/

interface Block {
  readonly id: string
  readonly isGroup: boolean
}

/** States, classes and tables: all have boxes with lines of their own in braces, and arrows with words behind a colon. */
export function structureBoxes(lines: readonly string[], { areBlocksGroups = false } = {}): WordedFigure {
  const boxes = new Map<string, WordedBox & { readonly notes: string[] }>()
  const links: WordedLink[] = []
  const open: Block[] = []

  const meet = (id: string, { label, note }: { readonly label?: string; readonly note?: string } = {}) => {
    const known = boxes.get(id)
    const parentId = known?.parentId ?? open.findLast((block) => block.isGroup && block.id !== id)?.id
    const notes = known?.notes ?? []
    if (note) notes.push(labelWords(note))
    boxes.set(id, { id, label: label || known?.label || labelWords(id), notes, parentId })
    return id
  }
  /** Where all begins and ends, the text has the same sign. */
  const endOf = (id: string, words: string) => (id === '[*]' ? meet(words) : meet(id))

  for (const line of lines.map((one) => one.trim().replace(/;$/, ''))) {
    const block = open.at(-1)
    if (/^(?:\}|end note)$/i.test(line)) {
      open.pop()
      continue
    }
    if (block && !block.isGroup) {
      meet(block.id, { note: line })
      continue
    }
    if (SETTING.test(line)) continue
    const link = LINK.exec(line)
    const note = NOTE.exec(line)
    const box = BOX.exec(line)
    const said = SAID.exec(line)
    if (link) {
      const [, from = '', fromCount = '', start = '', end = '', toCount = '', to = '', label = ''] = link
      const [isStart, isEnd] = [/[<*o]/.test(start), />|[*o](?!\{)/.test(end)]
      const counts = [fromCount, toCount].filter(Boolean).join(' – ')
      links.push({
        from: endOf(from, 'Start'),
        to: endOf(to, 'End'),
        label: labelWords([label.trim(), counts && `(${counts})`].filter(Boolean).join(' ')),
        marker: isStart && isEnd ? 'both' : isStart && !areBlocksGroups ? 'start' : 'end',
      })
    } else if (note) {
      const [, about = '', words] = note
      meet(about, words === undefined ? {} : { note: words })
      if (words === undefined) open.push({ id: about, isGroup: false })
    } else if (box) {
      const [, name = '', alias, label = '', brace] = box
      const id = alias ?? name
      meet(id, { label: labelWords(alias === undefined ? label : name) })
      if (brace) open.push({ id, isGroup: areBlocksGroups })
    } else if (said) meet(said[1] ?? '', { note: said[2] ?? '' })
  }
  return { boxes: [...boxes.values()], links }
}
