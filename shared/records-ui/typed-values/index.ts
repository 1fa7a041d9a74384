// Turns what people type, paste and import into the values that fields store. Nothing here draws.
export { type DateColumn, looksLikeDate, readDateColumn } from './date-column'
export { doubtfulDate, doubtfulNumber } from './doubtful'
export { readTypedDate, type TypedDate, type TypedDateOptions } from './typed-date'
export {
  type ChoiceIndex,
  choiceIndexOf,
  fieldLabel,
  type NamesAnswer,
  namesToMatch,
  normaliseName,
  type RelationNameIndex,
  relationNameIndex,
  splitNameList,
} from './typed-names'
export {
  answerNumberReader,
  decimalSignOfAnswer,
  NUMBER_KINDS,
  numberText,
  readTypedNumber,
} from './typed-number'
export {
  type ColumnSpelling,
  readTypedTick,
  type TypedValue,
  type TypedValueOptions,
  valueFromTypedText,
} from './typed-value'
export { type CalendarParts, calendarPartsInZone } from './wall-clock'
