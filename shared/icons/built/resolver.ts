import { globalSlot } from '@quendal/kit/global-slot'
import { ensureInkRest } from '../air/ensure-ink-rest'
import { GATED_ICON_SET } from '../idle-gate'
import { createIconResolver } from '../resolver'
import { fallbackZap, staticIcons } from './static-icons'

/** Static names that are withheld while a server's markup is drawn or hydrated. */
export const lateStaticNames = () => globalSlot('quendal.icons.late-static-names', () => new Set<string>())

function createBuiltResolver() {
  // The static icons are of the set, and should have their air although the set itself may never load.
  ensureInkRest()
  return createIconResolver({
    staticMap: staticIcons(),
    lateStaticNames: lateStaticNames(),
    fallbackZap: fallbackZap(),
    ...GATED_ICON_SET,
  })
}

// The package is free of side effects, so this runs only in a page that uses one of these names.
export const {
  IconResolver,
  DynamicIcon,
  getIconComponent,
  renderIcon,
  getCuratedIconIdsForPicker,
  isIconRegisteredSync,
  isRegisteredOrSetIconName,
  getIconWithColorAndSize,
} = createBuiltResolver()
