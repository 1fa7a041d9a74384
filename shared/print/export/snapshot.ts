/*
 * Carries content from a view to the writers in steps: capture, projection, draft, and finally the
 * artifact that a writer has made. Capturing holds the payload as it was given, and
 * applyProjection makes the stripped and limited copy. The rules travel beside the snapshot and
 * not in it, so the caller has to hand them to applyProjection before a draft is made. From the
 * projection on, results are frozen.
 */
import { deepFreeze } from './deep-freeze'
import { isWithin } from './json-pointer'
import { limitPayload } from './limits'
import type {
  ExportArtifact,
  TransferCoverage,
  TransferDraft,
  TransferLimits,
  TransferOmission,
  TransferPayload,
  TransferProjection,
  TransferSection,
  TransferSnapshot,
} from './payload'
import { projectPayload } from './project-payload'
import { withheldPaths } from './withhold'

interface SnapshotOptions {
  readonly id?: string
  readonly sourceId?: string
  readonly revision?: string
  readonly label?: string
  /**
   * Taken as given. Without it the content counts as complete, with its number of rows or, for
   * other kinds, as 1 of 1.
   */
  readonly coverage?: TransferCoverage
  readonly unsavedChanges?: boolean
  readonly sections?: readonly TransferSection[]
  readonly limits?: TransferLimits
  readonly projection?: TransferProjection
}

/**
 * Browsers offer randomUUID in secure contexts only, hence the fallback made of time and a random
 * number.
 */
const freshId = () => globalThis.crypto?.randomUUID?.() ?? `capture-${Date.now()}-${Math.random()}`

const countOf = (payload: TransferPayload) => (payload.kind === 'rows' ? payload.rows.length : 1)

/** The content as it is now, and what has to be withheld from it. Nothing is checked yet. */
export function captureSnapshot(
  payload: TransferPayload,
  options: SnapshotOptions = {},
): { readonly projection: TransferProjection; readonly snapshot: TransferSnapshot } {
  // A snapshot without a sourceId uses this id for both, so a generated one is shared by the two
  // fields.
  const { id = freshId(), projection = { rules: [] }, limits } = options
  const count = countOf(payload)
  return {
    projection,
    snapshot: {
      id,
      sourceId: options.sourceId ?? id,
      revision: options.revision ?? freshId(),
      capturedAt: new Date().toISOString(),
      label: options.label ?? 'Content',
      payload,
      coverage: options.coverage ?? { status: 'complete', included: count, total: count },
      unsavedChanges: options.unsavedChanges ?? false,
      omissions: [],
      sections: options.sections ?? [],
      ...(limits && { limits: { ...limits } }),
    },
  }
}

/** The snapshot without what must not leave the view, and within its limits. */
export function applyProjection(snapshot: TransferSnapshot, { rules }: TransferProjection): TransferSnapshot {
  // A new list, since both steps below add to it and the given snapshot must stay as it is.
  const omissions: TransferOmission[] = [...snapshot.omissions]
  // Withholding comes before the limits, so that what is withheld doesn't use up room, and the
  // limits work on checked JSON.
  const projected = projectPayload(snapshot.payload, rules, omissions)
  const payload = snapshot.limits
    ? limitPayload(projected, snapshot.limits, (omission) => omissions.push(omission))
    : projected
  const { coverage } = snapshot
  const included = payload.kind === 'rows' ? payload.rows.length : coverage.included
  // With 5 rows captured and maxRows 2, included is 2, which is less than 5, so the coverage
  // becomes partial while its total stays 5.
  const isCut = included < coverage.included
  // Rules for the payload also decide on sections: one that lies within a withheld place is
  // dropped.
  const withheld = withheldPaths(rules, 'payload')
  return deepFreeze({
    ...snapshot,
    payload,
    omissions,
    coverage: isCut
      ? { ...coverage, status: 'partial', included, reason: 'Source export limit applied' }
      : { ...coverage, included },
    sections: snapshot.sections
      .filter((section) => !withheld.some((path) => isWithin(section.path, path)))
      .map((section) => ({ ...section })),
  })
}

/** What the writers get of a projected snapshot. */
export function draftFromSnapshot(snapshot: TransferSnapshot): TransferDraft {
  // Projecting without rules gives the draft a payload copy of its own. Nothing is withheld at
  // this point, so the list for omissions is a throwaway, and those of the snapshot are copied
  // instead.
  return deepFreeze({
    snapshotId: snapshot.id,
    sourceId: snapshot.sourceId,
    sourceRevision: snapshot.revision,
    revision: 0,
    payload: projectPayload(snapshot.payload, [], []),
    omissions: snapshot.omissions.map((omission) => ({ ...omission })),
    manuallyEdited: false,
    provenance: [{ kind: 'original', description: 'Captured source snapshot' }],
  })
}

/** Every writer ends with it. Whoever reads the file's bytes gets a copy of their own. */
export function freezeArtifact({ file, omissions, ...artifact }: ExportArtifact): ExportArtifact {
  return deepFreeze({
    ...artifact,
    omissions: omissions.map((omission) => ({ ...omission })),
    ...(file && { file: frozenFile(file) }),
  })
}

function frozenFile({ filename, mime, bytes: given }: NonNullable<ExportArtifact['file']>) {
  const bytes = given.slice()
  return Object.freeze({
    filename,
    mime,
    // Object.freeze throws on a typed array that has elements, so the object around the bytes is
    // frozen and each read hands out a new copy.
    get bytes() {
      return bytes.slice()
    },
  })
}
