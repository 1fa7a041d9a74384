/*
 * Carries a payload through one fixed path to a finished file. The format is found by its id, the
 * payload is captured and projected into a draft, and the format's engine, loaded only then,
 * builds an artifact from that draft. The returned bytes, name and MIME type come from the
 * artifact's file, with fallbacks where it has none.
 */
import type { ExportArtifact, TransferPayload } from '../payload'
import { checkRegistrations } from '../registrations'
import { applyProjection, captureSnapshot, draftFromSnapshot } from '../snapshot'
import { TransferError } from '../transfer-error'
import type { EngineOptions, ExportFormat } from './export-format'
import { EXPORT_FORMATS } from './format-table'

export interface ExportOptions extends EngineOptions {
  /** Further formats, under ids of their own. */
  readonly registered?: readonly ExportFormat[]
  readonly signal?: AbortSignal
  readonly label?: string
}

export interface ExportFile {
  readonly bytes: Uint8Array<ArrayBuffer>
  readonly filename: string
  readonly mime: string
  readonly artifact: ExportArtifact
  blob(): Blob
}

/** The content as a file of that format, without what must not leave. */
export async function exportContent(
  payload: TransferPayload,
  formatId: string,
  { registered = [], signal = new AbortController().signal, label, ...options }: ExportOptions = {},
): Promise<ExportFile> {
  // `supports` isn't asked here, so refusing content that doesn't suit the format is left to its
  // engine.
  const format = checkRegistrations(EXPORT_FORMATS, registered).find(({ id }) => id === formatId)
  if (!format) {
    const message = `There is no "${formatId}" format. Choose one of the formats offered for this content.`
    throw new TransferError('unsupported-format', message)
  }
  const { snapshot, projection } = captureSnapshot(payload, { label })
  const draft = draftFromSnapshot(applyProjection(snapshot, projection))
  const engine = await format.load()
  const { filename = `export.${format.extension}` } = options
  // The name follows the spread so that the default, such as `export.csv`, reaches the engine too.
  const artifact = await engine.build(draft, { ...options, filename }, signal)

  const bytes = artifact.file?.bytes ?? new TextEncoder().encode(artifact.html ?? artifact.plainText)
  const mime = artifact.file?.mime ?? format.mime
  return {
    bytes,
    filename: artifact.file?.filename ?? filename,
    mime,
    artifact,
    blob: () => new Blob([bytes], { type: mime }),
  }
}
