import { isInCode, isInFence, lastLineStart, type RepairHandler } from './places'
import { rewriteFullReferenceLinks } from './tails'

const DEFINITION = /^ {0,3}\[([^\]]+)\]:/
/** What may still become one, or turn out to be a link. */
const DEFINITION_SO_FAR = /^ {0,3}\[(?!\[)[^\]]*\]?$/
const DEFINITIONS = new RegExp(DEFINITION, 'gm')

export const pendingReferenceDefinition: RepairHandler = {
  name: 'orvek-pending-reference-definition',
  // Before the brackets of a link that has only begun are taken off.
  priority: 0,
  handle(text) {
    const start = lastLineStart(text)
    const line = text.slice(start)
    const isPending = DEFINITION.test(line) || DEFINITION_SO_FAR.test(line)
    return isPending && !isInFence(text, start) ? text.slice(0, start) : text
  },
}

/** A picture within a link, as badges are written. */
const LINKED_PICTURE = /\[(!\[[^\]\n]*\](?:\[([^\]\n]*)\]|\([^()\n]*\)))\]\[([^\]\n]+)\]/g

const FOOTNOTE = /\[\^([^\]\s]+)\](?!:)/g

const normalised = (label: string) => label.trim().replace(/\s+/g, ' ').toLowerCase()

function definedIn(text: string): ReadonlySet<string> {
  const labels = [...text.matchAll(DEFINITIONS)].filter(({ index }) => !isInFence(text, index))
  return new Set(labels.map(([, label = '']) => normalised(label)))
}

/**
 * Links by name mostly come before their addresses, and notes after all else. Until then a link shows as its words, and the
 * number of a note not at all.
 */
export const pendingReferenceUses: RepairHandler = {
  name: 'orvek-pending-reference-uses',
  priority: 6,
  handle(text) {
    if (!text.includes('][') && !text.includes('[^')) return text
    const defined = definedIn(text)
    const isDefined = (reference: string) => defined.has(normalised(reference))
    const pictured = text.replace(LINKED_PICTURE, (whole, picture: string, source: string | undefined, target, at) => {
      if (isInCode(text, at)) return whole
      if (source !== undefined && !isDefined(source)) return ''
      return isDefined(target) ? whole : picture
    })
    const linked = rewriteFullReferenceLinks(pictured, ({ whole, bang, label, reference, start }) => {
      if (isDefined(reference) || isInCode(pictured, start)) return whole
      return bang ? '' : label
    })
    return linked.replace(FOOTNOTE, (whole, id: string, at: number) =>
      isDefined(`^${id}`) || isInCode(linked, at) ? whole : '',
    )
  },
}
