import { globalSlot } from '@quendal/kit/global-slot'

/** Marks an element that gets its texts as its title while they are cut. */
export const OVERFLOW_TITLE_ATTR = 'data-overflow-title'
const TEXT_CLASS = 'orvek-tile-text'
const SLACK_PX = 1

const isCut = ({ scrollWidth, clientWidth, scrollHeight, clientHeight }: Element): boolean =>
  scrollWidth > clientWidth + SLACK_PX || scrollHeight > clientHeight + SLACK_PX

function titleWhatIsCut(tile: Element): void {
  const texts = [...tile.querySelectorAll(`.${TEXT_CLASS} > span`)]
  const words = texts.map((text) => text.textContent.trim()).filter(Boolean)
  if (words.length > 0 && texts.some(isCut)) tile.setAttribute('title', words.join('\n'))
  else tile.removeAttribute('title')
}

function onEntry({ target, relatedTarget }: PointerEvent | FocusEvent): void {
  const tile = target instanceof Element ? target.closest(`[${OVERFLOW_TITLE_ATTR}]`) : null
  if (tile && !tile.contains(relatedTarget as Node | null)) titleWhatIsCut(tile)
}

/**
 * Looks at a tile as the pointer or the keyboard enters it. It listens on the window, once for all tiles: the layer that
 * draws titles reads them at the document, which is before anything that a tile could hear itself.
 */
export function watchOverflowTitles(): void {
  globalSlot('quendal.design-system.overflow-titles', () => {
    window.addEventListener('pointerover', onEntry, { capture: true, passive: true })
    window.addEventListener('focusin', onEntry, { capture: true, passive: true })
    return true
  })
}
