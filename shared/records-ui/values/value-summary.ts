import { fieldLabel } from '@quendal/kit/format'
import { isRecord, textFieldOf, textOf } from '@quendal/kit/unknown-value'

const TITLE_KEYS = ['title', 'name', 'label', 'display_name', 'full_name', 'headline']
const SHOWN = 3

const titleOf = (value: object): string => TITLE_KEYS.map((key) => textFieldOf(value, key).trim()).find(Boolean) ?? ''

const keysOf = (value: object) => Object.keys(value).filter((key) => key !== '__kind')
const keyWords = (key: string) => fieldLabel(key).toLowerCase()

const firstFew = (texts: readonly string[]) => `${texts.slice(0, SHOWN).join(', ')}${texts.length > SHOWN ? '…' : ''}`

function listSummary(items: readonly unknown[]): string {
  if (items.length === 0) return 'Empty list'
  const count = `${items.length} ${items.length === 1 ? 'item' : 'items'}`
  if (items.every(isRecord)) {
    const titles = items.map(titleOf).filter(Boolean)
    const keys = [...new Set(items.flatMap(keysOf))].map(keyWords)
    const shown = titles.length > 0 ? titles : keys
    return shown.length > 0 ? `${count} · ${firstFew(shown)}` : count
  }
  const texts = items.filter((item) => item != null && typeof item !== 'object').map(textOf)
  if (texts.length === items.length && items.length <= SHOWN) return texts.join(', ')
  return texts.length > 0 ? `${count} · ${firstFew(texts)}` : count
}

function memberText(value: unknown): string {
  if (value == null) return ''
  if (Array.isArray(value)) return listSummary(value)
  return typeof value === 'object' ? keysOf(value).slice(0, 2).map(keyWords).join(', ') : textOf(value)
}

/** A list or a record on one short line. */
export function valueSummary(value: object): string {
  if (Array.isArray(value)) return listSummary(value)
  const keys = keysOf(value)
  if (keys.length === 0) return 'Empty'
  const title = titleOf(value)
  const others = keys.length - 1
  if (title) return others > 0 ? `${title} · ${others} more ${others === 1 ? 'field' : 'fields'}` : title
  const members = keys
    .slice(0, 2)
    .map((key) => `${fieldLabel(key)}: ${memberText((value as Record<string, unknown>)[key])}`)
  return [...members, ...(keys.length > 2 ? [`+${keys.length - 2}`] : [])].join(' · ')
}
