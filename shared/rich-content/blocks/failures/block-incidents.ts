import { globalSlot } from '@quendal/kit/global-slot'
import { textOf } from '@quendal/kit/unknown-value'
import { wholeStart } from '@quendal/kit/whole-characters'
import { readHostCapability } from '@quendal/rich-content/store'
import type { BlockFailureReason } from './sentences'

const LONGEST_EXCERPT = 300

/** A block that could not be shown. */
export interface BlockIncident {
  readonly reason: BlockFailureReason
  readonly blockType: string
  readonly kind: string | null
  readonly message: string
  /** The beginning of what failed to draw. */
  readonly excerpt: string
  readonly conversationId?: string
  readonly messageId?: string
  readonly blockIndex?: number
  readonly host: string
  readonly build: string
}

export interface ReportedBlockFailure extends Omit<BlockIncident, 'host' | 'build' | 'excerpt'> {
  /** What failed to draw, whole. */
  readonly excerpt: unknown
}

const filed = () => globalSlot('quendal.rich-content.block-incidents', () => new Set<string>())

function excerptOf(value: unknown): string {
  let text: string
  try {
    text = typeof value === 'string' ? value : (JSON.stringify(value) ?? '')
  } catch {
    text = textOf(value)
  }
  return text.length > LONGEST_EXCERPT ? `${wholeStart(text, LONGEST_EXCERPT)}…` : text
}

function lineOf(incident: BlockIncident): string {
  const { reason, kind, blockType, message, host, build, conversationId, messageId, blockIndex } = incident
  const what = kind ? `kind "${kind}"` : `type "${blockType}"`
  const place = `conversation ${conversationId ?? 'none'}, message ${messageId ?? 'none'}, block ${blockIndex ?? 'none'}`
  return `[rich-content] block could not be displayed (${reason}) — ${what}: ${message} (host ${host}, build ${build}, ${place})`
}

/**
 * Tells the console and the host of a failed block, once in a page for each kind (or block type) and reason. Answers
 * whether this was the first. It never throws.
 */
export function reportBlockIncident(failure: ReportedBlockFailure): boolean {
  const key = `${failure.kind ? `kind:${failure.kind}` : `type:${failure.blockType}`}|${failure.reason}`
  if (filed().has(key)) return false
  filed().add(key)

  const incident: BlockIncident = {
    ...failure,
    excerpt: excerptOf(failure.excerpt),
    host: readHostCapability('renderHost') || 'unknown',
    build: readHostCapability('buildId') || 'unknown',
  }
  console.error(lineOf(incident))
  const file = readHostCapability('fileBlockIncident')
  if (!file) {
    console.warn(
      '[rich-content] this host files no block incidents (fileBlockIncident is not bound); the failure above is not in the queue.',
    )
    return true
  }
  try {
    file(incident)
  } catch (thrown) {
    console.warn('[rich-content] filing the block incident threw; it is not in the queue.', thrown)
  }
  return true
}
