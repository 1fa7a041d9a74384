export { isValidZone, zonedInstantText } from '@quendal/kit/format-time/wall-time'
export {
  type BusinessZoneReader,
  BusinessZones,
  businessZoneOf,
  readBusinessZones,
  setPageZone,
  shareBusinessZones,
} from './business-zones'
export {
  type DateFieldFacts,
  type DateFields,
  dateFieldsOf,
  hasRelativeWindows,
  resolveRelativeWindows,
  stampWindowZones,
} from './filters'
export { isRelativeWindow, type RelativeWindow, relativeWindow, type WindowBounds, type WindowOptions } from './window'
