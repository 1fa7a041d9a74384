import { type GlobalSlotKey, globalSlot } from '@quendal/kit/global-slot'
import type { IconComponent } from './icon-component'

/** Without a prototype: the names come from records, and `toString` must find nothing. */
const pageRecord = <Value>(key: GlobalSlotKey) => globalSlot<Record<string, Value>>(key, () => Object.create(null))

/** The icons of the set that were asked for so far, by normalised name. */
export const dynamicIconCache = () => pageRecord<IconComponent>('quendal.icons.dynamic-icon-cache')

export const customIconCache = () => pageRecord<IconComponent>('quendal.icons.custom-icon-cache')

/** Image sources by name, without the prefix `svg:`. */
export const svgRegistry = () => pageRecord<string>('quendal.icons.svg-registry')
