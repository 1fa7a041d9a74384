// Turns what people type, paste and import into the values that fields store. Nothing here draws.
export {
  type DateColumn,
  looksLikeDate,
  readDateColumn,
  readTypedDate,
  type TypedDate,
  type TypedDateOptions,
} from '@quendal/design-system/written-dates'
export { type CalendarParts, calendarPartsInZone } from '@quendal/kit/format-time/wall-clock'
export { readDatesInRows } from './dates-in-rows'
export { doubtfulDate, doubtfulNumber } from './doubtful'
export {
  type ChoiceIndex,
  choiceIndexOf,
  choiceSpeller,
  fieldLabel,
  type NamesAnswer,
  namesToMatch,
  normaliseName,
  type RelationNameIndex,
  relationNameIndex,
  splitChoiceList,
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
