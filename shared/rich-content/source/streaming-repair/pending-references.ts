import { isDefinitionLabel } from '../link-definitions'
import { isInCode, isInFence, lastLineStart, type RepairHandler } from './places'
import { rewriteFullReferenceLinks } from './tails'

const DEFINITION = /^ {0,3}\[([^\]]+)\]:/
/** What may still become one, or turn out to be a link. */
const DEFINITION_SO_FAR = /^[ \u00a0]{0,6}\[(?!\[)[^\]]*\]?$/
const DEFINITIONS = new RegExp(DEFINITION, 'gm')

export const pendingReferenceDefinition: RepairHandler = {
  name: 'orvek-pending-reference-definition',
  // Before the brackets of a link that has only begun are taken off.
  priority: 0,
  handle(text) {
    const start = lastLineStart(text)
    const line = text.slice(start)
    const above = text.slice(lastLineStart(text.slice(0, Math.max(0, start - 1))), start)
    if (isDefinitionLabel(above) && !isInFence(text, start)) return text.slice(0, start - above.length)
    const isPending = DEFINITION.test(line) || DEFINITION_SO_FAR.test(line)
    return isPending && !isInFence(text, start) ? text.slice(0, start) : text
  },
}

/** `[label][]`, or `![label]`. */
const COLLAPSED = /(?<!\\)(?:!\[([^[\]\n]+)\](?:\[\])?(?![[(])|(?<!\[)\[([^[\]\n]+)\]\[\])/g

/** Writers break their lines in a link's words, too. */
const OVER_LINES = /(?<!\\)\[((?:[^[\]\n]+\n){1,2}[^[\]\n]+)\]\[([^[\]\n]+)\]/g

const FOOTNOTE = /\[\^([^\]\s]+)\](?!:)/g

const normalised = (label: string) => label.trim().replace(/\s+/g, ' ').toLowerCase()

function definedIn(text: string): ReadonlySet<string> {
  const labels = [...text.matchAll(DEFINITIONS)].filter(({ index }) => !isInFence(text, index))
  return new Set(labels.map(([, label = '']) => normalised(label)))
}

/** A picture within a link, as badges are written. */
const LINKED_PICTURE = /\[(!\[[^\]\n]*\](?:\[([^\]\n]*)\]|\([^()\n]*\)))(?:\]\[([^\]\n]*)(\]|$)|\]?$)/g
const LINKED_PICTURE_SO_FAR = /\[!\[[^\]\n]*(?:\](?:\[[^\]\n]*|\([^()\n]*)?)?$/

export const pendingPictureLinks: RepairHandler = {
  name: 'orvek-pending-picture-links',
  // Before the brackets at the text's end are taken for those of a link with words.
  priority: 0,
  handle(text) {
    if (!text.includes('[![')) return text
    const start = lastLineStart(text)
    const open = text.slice(start).search(LINKED_PICTURE_SO_FAR)
    const whole = open === -1 || isInCode(text, start + open) ? text : text.slice(0, start + open)
    const defined = definedIn(text)
    const isDefined = (label?: string) => label !== undefined && defined.has(normalised(label))
    return whole.replace(
      LINKED_PICTURE,
      (link, picture: string, source?: string, target?: string, end = '', at = 0) => {
        if (isInCode(whole, at)) return link
        if (source !== undefined && !isDefined(source)) return ''
        return end === ']' && isDefined(target) ? link : picture
      },
    )
  },
}

/**
 * Links by name mostly come before their addresses, and notes after all else. Until then a link shows as its words, and the
 * number of a note not at all.
 */
export const pendingReferenceUses: RepairHandler = {
  name: 'orvek-pending-reference-uses',
  priority: 6,
  handle(text) {
    if (!['][', '[^', '!['].some((sign) => text.includes(sign))) return text
    const defined = definedIn(text)
    const isDefined = (reference: string) => defined.has(normalised(reference))
    const shown = text.replace(COLLAPSED, (whole, picture?: string, label = '', at = 0) =>
      isDefined(picture ?? label) || isInCode(text, at) ? whole : label,
    )
    const linked = rewriteFullReferenceLinks(shown, ({ whole, bang, label, reference, start }) => {
      // Code in a link's words may hold brackets of its own.
      if (isDefined(reference) || isInCode(shown, start + bang.length + label.length + 1)) return whole
      return bang ? '' : label
    })
    const whole = linked.replace(OVER_LINES, (link, label: string, reference: string, at: number) =>
      isDefined(reference) || isInCode(linked, at) ? link : label,
    )
    return whole.replace(FOOTNOTE, (note, id: string, at: number) =>
      isDefined(`^${id}`) || isInCode(whole, at) ? note : '',
    )
  },
}
