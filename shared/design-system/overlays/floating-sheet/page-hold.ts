import { globalSlot } from '@quendal/kit/global-slot'

/** The page is held once for all sheets, from the first that opens to the last that closes. */
const hold = () => globalSlot('quendal.design-system.page-hold', () => ({ holders: 0, offset: 0 }))

/** Keeps the page from scrolling. Answers the release, which may put it back where it was. */
export function holdPage(): (scrollBack: boolean) => void {
  const slot = hold()
  const { style } = document.body
  if (slot.holders === 0) {
    slot.offset = window.scrollY
    Object.assign(style, { position: 'fixed', width: '100%', top: `${-slot.offset}px`, overflow: 'hidden' })
  }
  slot.holders += 1
  return (scrollBack) => {
    slot.holders -= 1
    if (slot.holders > 0) return
    for (const name of ['position', 'width', 'top', 'overflow']) style.removeProperty(name)
    if (scrollBack) window.scrollTo({ top: slot.offset, behavior: 'instant' })
  }
}
