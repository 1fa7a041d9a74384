/*
 * Compares a tap button with the canonical geometry and words the first rule it breaks.
 * `findTapViolation` asks in a fixed order: tokens that differ from the root's, then measured
 * sizes of box, pill and glyph, then space that wrappers or a row's gap add around the button. The
 * override scopes bear on the first two checks: they list tokens that may differ, and some of them
 * switch the size check off. Sizes within the shared tolerance count as equal.
 */
import { canonicalGeometry, sizeOf, TOKENS, tokenOf } from './canon'
import {
  describe,
  hasOwnText,
  isInFlow,
  pillOf,
  pixels,
  soleTapElement,
  TAP_ELEMENT,
  TAP_GROUP,
  TOLERANCE_PX,
  wrapperSpace,
} from './elements'

const SIZE_TOKENS = [TOKENS.target, TOKENS.pill, TOKENS.wide, TOKENS.smallPill]

/** The only places where a token may differ from the root's. */
const OVERRIDE_SCOPES: readonly { selector: string; tokens: readonly string[]; skipsSizes: boolean }[] = [
  { selector: '[data-orvek-table][data-orvek-table-density]', tokens: [...SIZE_TOKENS, TOKENS.icon], skipsSizes: true },
  { selector: '[data-brivel-trigger]', tokens: [TOKENS.icon], skipsSizes: false },
  { selector: '[data-orvek-controls], [data-orvek-tap-dense]', tokens: SIZE_TOKENS, skipsSizes: true },
]

/**
 * Two wrappers are looked at for added space; the parent of the last one is still checked for a
 * gap.
 */
const WRAPPER_LEVELS = 2

/**
 * `closest` starts at the box, so a scope attribute on the button itself counts too.
 */
const scopesAround = (box: Element) => OVERRIDE_SCOPES.filter(({ selector }) => box.closest(selector))
const isOverridden = (box: Element, token: string) => tokenOf(box, token) !== tokenOf(document.documentElement, token)
const differs = (size: number, canon: number) => Math.abs(size - canon) > TOLERANCE_PX

function tokenViolation(box: Element): string | undefined {
  const allowed = scopesAround(box).flatMap(({ tokens }) => tokens)
  // A token allowed by one scope is allowed even if another scope around the box doesn't list it.
  const token = Object.values(TOKENS).find((name) => !allowed.includes(name) && isOverridden(box, name))
  return token && `${token} overridden to "${tokenOf(box, token)}" — tap geometry is not configurable`
}

function sizeViolation(box: Element): string | undefined {
  const pill = pillOf(box)
  if (!pill || scopesAround(box).some(({ skipsSizes }) => skipsSizes)) return undefined
  const [height, width, { minHeight, minWidth }] = [sizeOf(box), sizeOf(box, 'width'), getComputedStyle(box)]
  // A box whose own minimum reaches its measured size is held there by that minimum and is not
  // judged: 44px tall with a minimum height of 44px passes.
  if (pixels(minHeight) >= height - TOLERANCE_PX || pixels(minWidth) >= width - TOLERANCE_PX) return undefined

  const canon = canonicalGeometry()
  const small = box.matches('.orvek-tap-target-sm')
  const labelled = /orvek-tap-target-(?:inline|mobile-icon-only)/.test(box.className)
  const side = small ? canon.smallBox : canon.box
  if (differs(height, side)) return `button is ${height}px tall, canon is ${side}px`
  // A labelled button is as wide as its text, so only its height has a canon.
  if (!labelled && differs(width, side)) return `button is ${width}px wide, canon is ${side}px`

  // The set drops a repeat, so two equal pill sizes don't read as "32 or 32px" in the message.
  const accepted = [...new Set(small ? [canon.smallPill] : labelled ? [canon.pill, canon.widePill] : [canon.pill])]
  if (accepted.every((size) => differs(sizeOf(pill), size)))
    return `pill is ${sizeOf(pill)}px, canon is ${accepted.join(' or ')}px`

  const glyph = pill.querySelector('.orvek-tap-icon')
  // Where the icon token is overridden, the glyph has no canonical size to be held to.
  if (!glyph || isOverridden(box, TOKENS.icon) || !differs(sizeOf(glyph), canon.glyph)) return undefined
  return `glyph is ${sizeOf(glyph)}px, canon is ${canon.glyph}px`
}

function wrapperOf(element: Element): Element | undefined {
  const parent = element.parentElement
  if (!parent || parent === document.body || hasOwnText(parent)) return undefined
  // A parent counts as a wrapper only when nothing else in it takes part in the flow; its padding
  // then serves this one button.
  return [...parent.children].some((child) => child !== element && isInFlow(child)) ? undefined : parent
}

function gapViolation(element: Element): string | undefined {
  const row = element.parentElement
  if (!row) return undefined
  const { display, flexDirection, rowGap, columnGap } = getComputedStyle(row)
  // A gap beside plain text is fine. It only counts when another child of the row is a tap button
  // too.
  if (!/flex|grid/.test(display) || ![...row.children].some((child) => child !== element && soleTapElement(child)))
    return undefined
  // Flex columns stack along the row gap; flex rows and grids are judged by the column gap.
  const gap = pixels(display.includes('flex') && flexDirection.startsWith('column') ? rowGap : columnGap)
  if (gap <= TOLERANCE_PX) return undefined
  return `${describe(row)} adds a ${gap}px gap between tap buttons — remove it; tap buttons space themselves`
}

function spacingViolation(box: Element): string | undefined {
  const row = box.parentElement?.matches('.orvek-tap-group-row, .orvek-tap-search-measure') ? box.parentElement : null
  // With several buttons in a group's row, wrappers and gaps are not looked at.
  if (row && row.querySelectorAll(TAP_ELEMENT).length > 1) return undefined

  let outermost = row?.closest(TAP_GROUP) ?? box
  for (let level = 0; level < WRAPPER_LEVELS; level++) {
    const wrapper = wrapperOf(outermost)
    if (!wrapper) break
    const space = wrapperSpace(wrapper)
    // Padding of 8px on both sides makes 16px here.
    if (space > TOLERANCE_PX)
      return `${describe(wrapper)} adds ${space}px around a tap button — tap buttons space themselves`
    outermost = wrapper
  }
  return gapViolation(outermost)
}

export function findTapViolation(box: Element): string | undefined {
  // A box that isn't laid out, as under `display: none`, has no sizes to judge.
  if (box.getClientRects().length === 0) return undefined
  return tokenViolation(box) ?? sizeViolation(box) ?? spacingViolation(box)
}
