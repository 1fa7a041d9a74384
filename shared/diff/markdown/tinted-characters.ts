import type { DiffSegment, InlineDiffLine } from '../engine/types'

export type MarkdownDiffLine = Pick<InlineDiffLine, 'content' | 'type' | 'segments'>
/** Whether a changed pair is read as its new line alone, or each line stands by itself. */
export type MarkdownDiffMode = 'highlight' | 'inline'

/** For each character of the line, whether it is marked as changed. */
export function tintedCharacters({ content, type, segments }: MarkdownDiffLine, mode: MarkdownDiffMode): boolean[] {
  const isPlain = type === 'unchanged' || (type === 'removed' && mode === 'highlight')
  const whole = (isTinted: boolean) => new Array<boolean>(content.length).fill(isTinted)
  if (isPlain) return whole(false)
  if (!segments?.length) return whole(mode === 'highlight')
  const own: DiffSegment['type'] = type
  const tinted = segments
    .filter((segment) => segment.type === 'unchanged' || segment.type === own)
    .flatMap((segment) => new Array<boolean>(segment.value.length).fill(segment.type === own))
  return tinted.length === content.length ? tinted : whole(false)
}
