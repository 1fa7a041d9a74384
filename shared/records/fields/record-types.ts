type ForRecordTypes = { readonly applies_to_types?: readonly string[] | null }

/** Whether a field belongs to every record of its table, whatever the record's type. */
export const isTableWideField = (field: ForRecordTypes) => !field.applies_to_types?.length

/** Whether a field or a rule applies to records of this type. One that names types is not for untyped records. */
export function fieldAppliesTo(field: ForRecordTypes, recordType: string | null | undefined): boolean {
  return isTableWideField(field) || (field.applies_to_types ?? []).some((type) => type === recordType)
}
