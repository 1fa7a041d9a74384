export { escapeRegExp } from '../../texts/text-patterns'
export { isFiniteNumber, stringOrEmpty } from '../../values/unknown-value'
export { type BytesOptions, formatBytes } from './bytes'
export {
  cachedCollator,
  caselessCollator,
  caselessNumericCollator,
  numericCollator,
  type TextComparer,
} from './collators'
export { type CountOptions, formatCount } from './count'
export {
  displayId,
  isLowerCaseUuid,
  isRfcUuid,
  isTrimmedUuid,
  isUuid,
  UUID_IN_TEXT,
  type Uuid,
  valueToSearch,
} from './ids'
export { type InitialsOptions, initialsOf } from './initials'
export { type FieldLabelOptions, fieldLabel, humanizeLabel, labelOr } from './labels'
export { leftOutNote } from './left-out'
export { formatMoney, type MoneyOptions, minorPerMajor } from './money'
export { formatPercent, type PercentOptions } from './percent'
export { countedNoun, pluralNoun } from './plural-noun'
export { hasLongUnbrokenRun } from './text'
export { formatText, TEXT_CASE_DEFAULTS, type TextCaseOptions } from './text-case'
export { TITLE_WORDS } from './title-words'
export { VALUE_FORMAT_IDS, type ValueFormatId } from './value-format-ids'
