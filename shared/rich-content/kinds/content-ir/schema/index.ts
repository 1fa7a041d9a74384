export {
  type ConversionProblem,
  type ConvertedSchema,
  convertEmittedJsonSchema,
} from './json-schema'
export {
  CONTENT_IR_FAMILIES,
  type FieldForm,
  type KindField,
  type KindFields,
  type KindSchema,
  type RecordValueType,
  referencedKinds,
} from './kind-schema'
export {
  createKindSchemaCache,
  type DegradedReason,
  type KindSchemaCache,
  type KindSchemaSource,
  type KindValidation,
} from './kind-validation'
export { defaultFieldValue, type Projection, projectOntoSchema } from './projection'
export { type KindFieldEdge, KindStorageError, type StoredKindField, storedFieldsToKindSchema } from './stored-fields'
export { type EmittedSchema, loadStructuralValidator } from './structural-check'
export {
  lacksNestedSchema,
  type NestedSchemas,
  type ObjectCheck,
  type Placement,
  validateFinalFieldValue,
  validateObjectAgainstFields,
  validateObjectAgainstSchema,
  validateObjectAsKind,
  validateRecordObject,
  validateRecordScalar,
  validateScalarField,
  validateValueAgainstField,
} from './value-checks'
