export { type DateOrder, dateOrderOf } from './date-order'
export {
  DEFAULT_DATE_TIME,
  fixedOffsetZone,
  formatDateTime,
  kitDateText,
  shortUtcDate,
  valueDateText,
} from './date-text'
export { isIsoDay, isoDayOf, parseIsoDay, todayInZone, zonedDayStart } from './days'
export {
  type DisplayZoneSlot,
  displayLocale,
  displayTimeZone,
  displayZoneOptions,
  displayZoneRevision,
  displayZoneSlot,
  listenDisplayZone,
  setComputerFormats,
  setDisplaySettings,
  settingsDifferFromRendered,
  typingLocale,
  withRenderedSettings,
} from './display-settings'
export { type DurationOptions, formatDuration, formatDurationSeconds } from './duration'
export {
  cachedIntl,
  cachedNumberFormat,
  formatNumber,
  type IntlCache,
  intlCache,
  intlCacheKey,
  isValidTimeZone,
  valueNumberFormat,
} from './formatters'
export {
  dayWrittenAsMidnight,
  parseInstant,
  parseInstantNonZero,
  readDateValue,
  readDateValueText,
  wallClockInUtc,
} from './instants'
export { formatRelativeTime, type RelativeTimeOptions } from './relative-time'
export { readTimeOfDay, type TimeOfDay, timeOfDayFormat } from './time-of-day'
export { ZONE_STYLES, zoneAbbreviation, zoneDateTimeText, zoneOrUtc, zoneText } from './zones'
