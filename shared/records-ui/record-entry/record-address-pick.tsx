import { type RecordAddressValue, recordIdOfAddress, relationAddress } from '@quendal/records/record-address'
import { RelationFieldPick } from './relation-field-pick'

export interface RecordAddressPickProps {
  tableId: string
  address?: RecordAddressValue | null
  onChange(address: RecordAddressValue | undefined): void
  className?: string
}

/** Picks one record of a table, for a text that points at it. */
export function RecordAddressPick({ tableId, address, onChange, className }: RecordAddressPickProps) {
  const field = {
    id: 'kind-record',
    key: 'kind_record',
    label: 'Record',
    name: 'Record',
    type: 'relation',
    relation_target: tableId,
    multi: false,
    relation_max: 1,
  }
  return (
    <RelationFieldPick
      field={field}
      value={recordIdOfAddress(address) ?? null}
      onChange={(id, name) => onChange(typeof id === 'string' ? relationAddress(id, tableId, name) : undefined)}
      allowCreate={false}
      emptyTriggerText="Choose a record"
      className={className}
    />
  )
}
