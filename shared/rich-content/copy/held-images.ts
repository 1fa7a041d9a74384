import { mapCodeRanges } from '@quendal/rich-content/code-ranges'
import { SetAside } from '@quendal/rich-content/set-aside'
import { mayLoadImage } from '../media/shown-images'
import { editMarkup, type MarkupTag, markupTags } from '../source/html-text/markup'

/**
 * An escaped sign; or what may make a picture of a link, with the link's start, and its address where that is plain to read.
 * Signs before no link match too, or a long row of them would be read anew from each.
 */
const ESCAPE_OR_PICTURE = /\\.|!+(?:(?=(\[)(?!\^)(?:[^[\]]*\]\(\s*<?([^\s()<>]+)(?=[\s)>]))?)|)/gs

/** Programs read more ways to write a sign than stand here, so whoever uses one is taken to hide something. */
function isLoaded(address: string): boolean {
  const plain = address.replaceAll('&amp;', '&')
  return !/\\|&#?\w+;/.test(plain) && mayLoadImage(plain)
}

const LOADING = /^(?:src|srcset|poster|data|background|(?:xlink:)?href)$/
/** Drawings have styles in attributes of their own, and others that change any of their attributes. */
const STYLES = /^(?:style|cursor|mask|filter|clip-path|fill|stroke|marker[-a-z]*|to|from|by|values)$/

/** Whether these styles may load something. Engines pass over tabs and line ends in an address. */
const mayLoad = (styles: string): boolean =>
  /[\\&@]|\(\s*["']?\s*\w+:|https?:|\/\//i.test(styles.replace(/[\t\r\n]/g, ''))

const isHeld = ({ name: tag, isEnd, end, textEnd, attributes }: MarkupTag, text: string): boolean =>
  !isEnd &&
  ((tag === 'style' && mayLoad(text.slice(end, textEnd))) ||
    attributes.some(({ name, value }) => {
      if (STYLES.test(name)) return mayLoad(value)
      const addresses = name === 'srcset' ? value.split(/[\s,]+/) : [value]
      return LOADING.test(name) && !(tag === 'a' && name === 'href') && !addresses.every(isLoaded)
    }))

const DIAGRAM = /^([\s>]*[`~]{3}[^\w\r\n]*)mermaid\b/i
/** Words can have elements, and all of it styles. What stands in `%%{` may part any word of these. */
const LOADS = /<\w[^<>]*=|url\(|image-set\(|@import|\S%%\{/i
/** Settings can make a picture of a box, and write any of these words with escapes. Of the rest, only lines of styles can. */
const SETTINGS = /@\{|%%\{|^[ \t>]*---/m
const STYLE_LINES = /^.*(?:style|classDef).*$/gim
const PICTURE_OR_ESCAPE = /\bimg\b|\\(?!n)/i

/** The code as plain text where it is a diagram that would load something. Our own drawing of it leaves that out. */
function withHeldDiagram(code: string): string {
  const settings = SETTINGS.test(code) ? code : (code.match(STYLE_LINES) ?? []).join('\n')
  const mayLoad = LOADS.test(code) || PICTURE_OR_ESCAPE.test(settings)
  return mayLoad ? code.replace(DIAGRAM, '$1text') : code
}

/**
 * The markdown with a link in the place of each picture that still waits on the screen: many programs into which it is pasted,
 * or that open its file, would ask for it at once. Whatever else would load something stands there as it is written.
 */
export function withHeldImages(markdown: string): string {
  if (!/!\[|<\w|mermaid/i.test(markdown)) return markdown
  const code = new SetAside('\ue013')
  const words = mapCodeRanges(code.open(markdown), (_, raw) => code.take(withHeldDiagram(raw)))
  const hasLinks = /\][(:]/.test(words)
  const prose = words.replace(ESCAPE_OR_PICTURE, (written, link?: string, address?: string) => {
    if (!hasLinks || !link || (address && isLoaded(address))) return written
    return address ? '' : written.replaceAll('!', '\\!')
  })
  const held = Array.from(markupTags(prose)).filter((tag) => isHeld(tag, prose))
  const edits = held.map(({ start }) => ({ start, end: start + 1, text: '&lt;' }))
  return code.putBack(editMarkup(prose, edits))
}
