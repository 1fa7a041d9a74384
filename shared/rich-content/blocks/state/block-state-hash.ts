import { jsonOf } from '@quendal/kit/unknown-value'

/** Names a block by its content: FNV-1a with 32 bits over the text's code units, in base 36. */
export function blockStateHash(value: unknown): string {
  const text = typeof value === 'string' ? value : (jsonOf(value) ?? '')
  let hash = 2166136261
  for (let index = 0; index < text.length; index++) hash = Math.imul(hash ^ text.charCodeAt(index), 16777619)
  return (hash >>> 0).toString(36)
}
