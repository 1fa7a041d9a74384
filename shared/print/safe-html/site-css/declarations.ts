import { SITE_PREFIX } from '../site-schema'
import { outerText, piecesOf, splitOutside, withoutComments } from './css-text'

export const LONGEST_STYLE = 262_144
export const LONGEST_DECLARATION = 4096

export interface FontContext {
  /** The fonts that the site brings along, in lower case. Reading a font's own rule adds it. */
  readonly families: Set<string>
  /** False while the fonts are only collected. */
  readonly renaming: boolean
}

interface Place extends FontContext {
  readonly inFontFace: boolean
}

const PROPERTY = /^(?:--[\w-]+|-?[a-z][a-z-]*)$/
const BINDS_CODE = /^(?:behaviou?r|-(?:moz|webkit)-binding)$/
const FORBIDDEN =
  /[\\<{}@]|javascript:|vbscript:|behaviou?r|-moz-binding|(?:expression|(?:-webkit-)?image-set|cross-fade|\b(?:src|paint|element))\s*\(/i
const IMPORTANT = /\s*!\s*important$/i
const ANIMATION = /^(?:-webkit-)?animation(?:-name)?$/
const ANIMATION_WORDS = new Set(
  `none ease ease-in ease-out ease-in-out linear step-start step-end infinite normal reverse alternate
  alternate-reverse forwards backwards both running paused initial inherit unset revert`.split(/\s+/),
)

const ADDRESS = /^(url\(\s*["']?)([\s\S]*?)(["']?\s*\))$/i
const ALLOWED_ADDRESS = /^(?:https?:\/\/|data:image\/(?:png|jpe?g|gif|webp|avif|svg\+xml)[;,]|#)/i

/** The address in the piece; nothing when the piece is no address. */
export const addressIn = (piece: string): string | undefined => ADDRESS.exec(piece)?.[2]

const isAllowedAddress = (address: string): boolean => ALLOWED_ADDRESS.test(address)

/** Leads the addresses of places inside the site to their prefixed ids. */
export const withPrefixedFragments = (value: string): string =>
  piecesOf(value)
    .map((piece) =>
      piece.replace(ADDRESS, (whole, opening, address: string, closing) =>
        address.startsWith('#') ? `${opening}#${SITE_PREFIX}${address.slice(1)}${closing}` : whole,
      ),
    )
    .join('')

const isHarmless = (value: string) =>
  value !== '' &&
  !FORBIDDEN.test(value) &&
  outerText(value) !== undefined &&
  piecesOf(value).every((piece) => isAllowedAddress(addressIn(piece) ?? '#'))

/** Only words outside brackets are names: `steps(4, end)` holds none. */
const withPrefixedAnimations = (value: string) =>
  splitOutside(value, ',')
    .map((part) =>
      part
        .trim()
        .split(/\s+(?![^(]*\))/)
        .map((word) =>
          /^[a-z_][\w-]*$/i.test(word) && !ANIMATION_WORDS.has(word.toLowerCase()) ? SITE_PREFIX + word : word,
        )
        .join(' '),
    )
    .join(', ')

/** The fonts of the value, where those of the site have its prefix; nothing for a font with a name of other signs. */
function fontsOf(value: string, { families, renaming, inFontFace }: Place): string | undefined {
  const written = splitOutside(value, ',').map((part) => part.trim())
  const names = written.map((family) => family.replace(/^["']/, '').replace(/["']$/, ''))
  if (inFontFace) {
    if (!names.every((name) => /^[\w -]+$/.test(name))) return undefined
    for (const name of names) families.add(name.toLowerCase())
  }
  return written
    .map((family, index) => {
      const name = names[index] ?? ''
      const isOwn = inFontFace || (renaming && families.has(name.toLowerCase()))
      return isOwn ? `'${SITE_PREFIX}${name}'` : family
    })
    .join(', ')
}

/** Up to the size, behind which the shorthand names its fonts. */
const UP_TO_SIZE = /^[^"',]*?\d(?:[a-z]+|%)(?:\s*\/\s*[\d.]+[a-z%]*)?\s+/i

function withOwnFonts(shorthand: string, place: Place): string {
  const start = UP_TO_SIZE.exec(shorthand)?.[0] ?? shorthand
  return start + (fontsOf(shorthand.slice(start.length), { ...place, inFontFace: false }) ?? '')
}

const isSmallLayer = (value: string) => value === 'auto' || (/^-?\d{1,3}$/.test(value) && Math.abs(Number(value)) <= 10)

/** The value as the property may have it here; nothing when it may not. */
function keptValue(property: string, value: string, place: Place): string | undefined {
  if (property === 'position') return /^(?:static|relative|absolute)$/i.test(value) ? value : undefined
  if (property === 'z-index') return isSmallLayer(value) ? value : undefined
  if (ANIMATION.test(property)) return withPrefixedAnimations(value)
  if (property === 'font-family') return fontsOf(value, place)
  if (property === 'font') return withOwnFonts(value, place)
  return value
}

function cleanDeclaration(text: string, place: Place): string | undefined {
  const colon = text.indexOf(':')
  if (colon === -1 || text.length > LONGEST_DECLARATION) return undefined
  const name = text.slice(0, colon).trim()
  const property = name.toLowerCase()
  const value = text.slice(colon + 1).trim()
  if (!PROPERTY.test(property) || BINDS_CODE.test(property) || !isHarmless(value)) return undefined
  const important = IMPORTANT.test(value) ? ' !important' : ''
  const kept = keptValue(property, value.replace(IMPORTANT, ''), place)
  if (!kept) return undefined
  // Custom properties are told apart by their capitals.
  return `${property.startsWith('--') ? name : property}:${withPrefixedFragments(kept)}${important}`
}

function cleanBlock(block: string, place: Place): string {
  if (block.length > LONGEST_STYLE) return ''
  return splitOutside(withoutComments(block), ';')
    .flatMap((part) => cleanDeclaration(part, place) ?? [])
    .join('; ')
}

/** What a `style` attribute or the body of a rule may say, joined by "; ". */
export const sanitizeDeclarations = (block: string, fonts: FontContext): string =>
  cleanBlock(block, { ...fonts, inFontFace: false })

export const sanitizeFontFace = (block: string, fonts: FontContext): string =>
  cleanBlock(block, { ...fonts, inFontFace: true })
