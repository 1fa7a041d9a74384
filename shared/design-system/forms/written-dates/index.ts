// What a text says that is one date with its year, as cells of tables are. Date fields read `typed-dates`, such as "tomorrow".
export { type DateColumn, dayLocaleAmong, looksLikeDate, momentsInColumn, readDateColumn } from './date-column'
export { isNumbering } from './numbering'
export { readTypedDate, type TypedDate, type TypedDateOptions } from './typed-date'
