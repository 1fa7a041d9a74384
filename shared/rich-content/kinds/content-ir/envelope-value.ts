import { isRecord } from '@quendal/kit/unknown-value'
import type { IrEnvelope } from './envelope'
import { setOwnMember } from './parser/own-member'
import { memberAt } from './path-keys'

/** The whole value of an envelope, with what the schemas of its kinds don't know back in its place. */
export function valueFromEnvelope({ root, nodeIndex }: IrEnvelope): unknown {
  const value = structuredClone(root.value)
  const entries = Object.entries(isRecord(nodeIndex) ? nodeIndex : {}).flatMap(([key, node]) => {
    const extra = isRecord(node) && isRecord(node.residue) ? node.residue.extra : null
    // Looked up before anything is put back, since the keys were made for the value as it is.
    return isRecord(extra) ? [{ key, extra, object: memberAt(value, key) }] : []
  })
  addCopies(value, isRecord(root.residue) ? root.residue.extra : null)
  for (const { key, extra, object } of entries) addCopies(object ?? memberAt(value, key), extra)
  return value
}

function addCopies(object: unknown, extra: unknown) {
  if (!isRecord(object) || !isRecord(extra)) return
  for (const [key, member] of Object.entries(extra)) setOwnMember(object, key, structuredClone(member))
}
