import type { Nodes } from 'hast'
import { typesetterNow } from '../late-engines/math/math-engine'
import type { Place } from './places'

/** A command, or else words between them. */
const WORDS = /\\(?:(?:begin|end)\s*\{[^{}]*\}|[A-Za-z]+|.)|([\p{L}\p{N}]+(?:[ \t]+[\p{L}\p{N}]+)*)/gsu
const SHORTEST = 3
/** How columns stand, and how far things are apart. Letters don't show it. */
const LAYOUT = /^(?:[lcr]+|\d+(?:pt|em|ex|mu|mm|cm|in))$/
/**
 * A formula is drawn once more for each word that its drawing lacks, such as the name of a colour. Nobody uses so many, and
 * further ones go.
 */
const MOST_DRAWINGS = 20

const isUnseen = ({ properties: { style, className } }: Extract<Nodes, { type: 'element' }>) =>
  /color:\s*transparent/.test(String(style)) || String(className).includes('katex-mathml')

function lettersOf(node: Nodes): string {
  if (node.type === 'text') return node.value.replace(/[\s\u200b]/g, '')
  if (!('children' in node) || (node.type === 'element' && isUnseen(node))) return ''
  return node.children.map(lettersOf).join('')
}

/** The typesetter knows no labels or references, and gets none. All else keeps its place. */
const withoutLabels = (tex: string) =>
  tex.replace(/\\(?:label|(?:eq)?ref)\s*\{[^{}]*\}/g, (label) => ' '.repeat(label.length))

/** Where words of the formula stand that can go without a change in what is drawn. */
export function unseenInFormula(written: string): Place[] {
  const typeset = typesetterNow()
  if (!typeset) return []
  const draw = (tex: string) => {
    try {
      return typeset(tex, { display: true }).map(lettersOf).join('')
    } catch {
      return undefined
    }
  }
  const tex = withoutLabels(written)
  const drawn = draw(tex)
  // What can't be read shows as it is written.
  if (drawn === undefined) return []
  const known = new Map<string, boolean>()
  return Array.from(tex.matchAll(WORDS)).flatMap(({ 1: word, index }) => {
    if (word === undefined) return []
    const isDrawn = word.length < SHORTEST || LAYOUT.test(word) || drawn.includes(word.replace(/\s/g, ''))
    const canGo = () =>
      known.size >= MOST_DRAWINGS || draw(tex.slice(0, index) + tex.slice(index + word.length)) === drawn
    const isUnseen = !isDrawn && (known.get(word) ?? canGo())
    if (!isDrawn) known.set(word, isUnseen)
    return isUnseen ? [{ start: index, end: index + word.length }] : []
  })
}

/** What a formula loads is named in brackets behind a colon, unless a macro puts that together. */
const mayNameAddress = (tex: string): boolean =>
  tex.includes('#') || (tex.includes(':') && tex.indexOf(':') < tex.lastIndexOf('('))

/**
 * The formula as mere letters, where it shows as it is written. Other programs know more commands, and some of these take
 * styles, by which they would ask a site at once.
 */
export function heldFormula(tex: string): string | undefined {
  const typeset = typesetterNow()
  if (!typeset || !mayNameAddress(tex)) return undefined
  try {
    typeset(withoutLabels(tex), { display: true })
    return undefined
  } catch {
    const sign = ['!', '"', '+', '@'].find((one) => !tex.includes(one))
    return sign ? `\\verb${sign}${tex.replace(/\s+/g, ' ')}${sign}` : ''
  }
}
