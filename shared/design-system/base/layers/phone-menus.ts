import { globalSlot } from '@quendal/kit/global-slot'
import { MOBILE_BREAKPOINT } from '@quendal/kit/media-query'

/** Nothing where media queries cannot be asked. */
export const phoneQuery = (): MediaQueryList | undefined =>
  window.matchMedia?.(`(max-width: ${MOBILE_BREAKPOINT - 1}px)`)

const holds = globalSlot('quendal.design-system.phone-menu-holds', () => ({
  count: 0,
  fixedBefore: false,
  stopFollowing: () => {},
}))

function writeMark(): void {
  const { dataset } = document.documentElement
  if (holds.count > 0 && phoneQuery()?.matches !== false) dataset.phoneMenus = 'fixed'
  else if (!holds.fixedBefore) delete dataset.phoneMenus
}

/** While any hold lasts on a phone-sized viewport, the root element carries `data-phone-menus` "fixed". */
export function holdPhoneMenusFixed(): () => void {
  if (holds.count === 0) {
    holds.fixedBefore = document.documentElement.dataset.phoneMenus === 'fixed'
    const query = phoneQuery()
    query?.addEventListener('change', writeMark)
    holds.stopFollowing = () => query?.removeEventListener('change', writeMark)
  }
  holds.count += 1
  writeMark()

  let held = true
  return () => {
    if (!held) return
    held = false
    holds.count -= 1
    if (holds.count === 0) holds.stopFollowing()
    writeMark()
  }
}
