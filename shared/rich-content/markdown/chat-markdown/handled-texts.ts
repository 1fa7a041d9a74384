import { liftKindJsonSpans } from '@quendal/content-ir/text-surfaces/lift-spans'
import { sharedContext } from '@quendal/kit/shared-context'
import { looksLikeKindAnswer } from '@quendal/rich-content/kind-json/kind-signals'
import { hasKindJsonSpans } from '@quendal/rich-content/kind-json/kind-spans'

/** The texts that a gate further out has handed on. Inside they are left alone, or they would be handed on without end. */
export const HandledKindTextsContext = sharedContext<readonly string[]>('@quendal/rich-content/handled-kind-texts', [])

/** Whether a text that was given as prose holds values of kinds. */
export function isKindDataForText(text: string, handled: readonly string[] = []): boolean {
  const lifted = liftKindJsonSpans(text)
  if (!lifted || !looksLikeKindAnswer(lifted) || !hasKindJsonSpans(lifted)) return false
  const trimmed = text.trim()
  return !handled.some((known) => known.includes(trimmed))
}
