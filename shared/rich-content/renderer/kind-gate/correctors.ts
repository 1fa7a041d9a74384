/*
 * Runs the corrector registered for a kind over a complete value, and puts what it reports into
 * the envelope's notices. withCorrections finds the corrector in a map shared through a global
 * slot, lets correct run it, and builds a new envelope without touching the given one. Results are
 * remembered by envelope object, so a redraw with the same envelope neither runs the corrector nor
 * warns again.
 */
import type { IrEnvelope, IrNotice } from '@quendal/content-ir/envelope'
import { globalSlot } from '@quendal/kit/global-slot'
import { messageOf } from '@quendal/kit/message-of'
import { isRecord } from '@quendal/kit/unknown-value'

/** Mends a whole value where it breaks the kind's own rules, and says each time what was mended. */
type KindCorrector = (value: Readonly<Record<string, unknown>>) => {
  readonly value: Readonly<Record<string, unknown>>
  readonly corrections: readonly string[]
}

/** By kind. */
export const kindCorrectors = () =>
  globalSlot('quendal.rich-content.kind-correctors', () => new Map<string, KindCorrector>())

const CORRECTED = 'kind_corrected'

const isCorrected = (notices: readonly IrNotice[] | null | undefined) =>
  notices?.some(({ code }) => code === CORRECTED) ?? false

function correct(kind: string, value: Readonly<Record<string, unknown>>, corrector: KindCorrector) {
  try {
    const corrected = corrector(value)
    if (corrected.corrections.length > 0) {
      console.warn(`[content-ir] ${kind} corrected before render: ${corrected.corrections.join('; ')}`)
    }
    return corrected
  } catch (error) {
    const message = messageOf(error)
    console.warn(`[content-ir] ${kind} corrector failed: ${message} — shown as written`)
    // A failure counts as one correction of the unchanged value, so the envelope gets a notice and
    // the corrector isn't tried on it again.
    return { value, corrections: [`${kind} could not be checked against its own rules (${message}); shown as written`] }
  }
}

const known = new WeakMap<IrEnvelope, IrEnvelope>()

/** The envelope after its kind's corrector, which sees each value once. */
export function withCorrections(envelope: IrEnvelope): IrEnvelope {
  const { kind, status, value, residue } = envelope.root
  const corrector = kindCorrectors().get(kind)
  // The notice check is for an envelope that came out of here: it is a new object, for which known
  // has no entry.
  if (status !== 'complete' || !corrector || !isRecord(value) || isCorrected(residue?.notices)) return envelope
  const before = known.get(envelope)
  if (before) return before
  const { value: corrected, corrections } = correct(kind, value, corrector)
  const notices = corrections.map((message) => ({ code: CORRECTED, message }))
  // Without a correction the given envelope stays, so a corrector that changes a value but reports
  // nothing has no effect.
  const after: IrEnvelope =
    corrections.length === 0
      ? envelope
      : {
          ...envelope,
          root: {
            ...envelope.root,
            value: corrected,
            residue: {
              extra: residue?.extra ?? null,
              optionalMissing: residue?.optionalMissing ?? null,
              notices: [...(residue?.notices ?? []), ...notices],
            },
          },
        }
  known.set(envelope, after)
  return after
}
