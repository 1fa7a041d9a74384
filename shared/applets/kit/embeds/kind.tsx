import { type RecordAddressValue, recordIdOfAddress, relationAddress } from '@quendal/records/record-address'
import { useFrame } from '../frame/context'
import { StandIn } from './stand-in'

type KindProps =
  | { readonly record: string | null | undefined; readonly table: string }
  | { readonly address: RecordAddressValue }
  | { readonly kind: string; readonly value: unknown }

/** A record, or any typed value, in its own shape. */
export function Kind(props: KindProps) {
  const { renderRecord, renderKind } = useFrame()
  if ('kind' in props) {
    const { kind, value } = props
    return (
      renderKind?.(kind, value) ?? <StandIn what={`kind:${kind}`}>No renderer for kind {kind} in this frame</StandIn>
    )
  }
  const address = 'address' in props ? props.address : relationAddress(props.record ?? '', props.table)
  if (!('address' in props) && !recordIdOfAddress(address)) {
    return <StandIn what="kind:record">No record chosen</StandIn>
  }
  return renderRecord?.(address) ?? <StandIn what="kind:record">This host cannot show a record as its shape</StandIn>
}
