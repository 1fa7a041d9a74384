// Records on the page: fields, pickers, lists and the import of rows. Pages that show an organization's data import the
// piece they need. Code of applets gets those that are named here.
export { ChartBlock } from './chart-block'
export { RecordAddressPick, RelationFieldPick } from './record-entry'
export { default as RecordPickerBody } from './record-picker/record-picker-body'
