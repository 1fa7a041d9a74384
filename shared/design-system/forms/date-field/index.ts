export { DateField, type DateFieldProps, DateTimeField, TimeField } from './date-field'
