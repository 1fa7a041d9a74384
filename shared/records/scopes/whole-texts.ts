import { summarizeError } from '@quendal/kit/net-errors'
import { sha256Of } from '@quendal/kit/sha-256'
import type { ScopeValue, WholeValue } from './value'

export type FileTextReader = (fileId: string) => Promise<string>

/** Reads the whole text and checks it against what the cell says of it. The error that it throws says why it failed. */
async function wholeTextOf({ file_id, chars, sha256 }: WholeValue, read: FileTextReader | undefined): Promise<string> {
  if (!file_id) throw new Error('The rest of this text is still being saved.')
  if (!read) throw new Error('This place cannot open the file that holds the whole text.')
  const text = await read(file_id)
  const length = [...text].length
  if (typeof chars === 'number' && length !== chars)
    throw new Error(`The file holds ${length} characters, not ${chars}.`)
  if (!sha256) return text
  // Browsers offer no digests to pages of an insecure origin.
  if (!globalThis.crypto?.subtle) throw new Error('This browser cannot check the file.')
  if ((await sha256Of(text)) === sha256.toLowerCase()) return text
  throw new Error("The file's content is not the text the cell points at.")
}

function readingEachOnce(read: FileTextReader): FileTextReader {
  const reads = new Map<string, Promise<string>>()
  return (fileId) => {
    const text = reads.get(fileId) ?? read(fileId)
    reads.set(fileId, text)
    return text
  }
}

/** Replaces the beginning of a long text by the whole text. Where that fails, the value is marked as incomplete. */
export async function completeWholeTexts(values: readonly ScopeValue[], readFileText?: FileTextReader | null) {
  const read = readFileText ? readingEachOnce(readFileText) : undefined

  async function complete(cell: ScopeValue): Promise<void> {
    const { value: head, whole_value: whole } = cell
    if (!whole || whole.in_value || typeof head !== 'string') return
    try {
      cell.value = await wholeTextOf(whole, read)
      cell.incomplete = null
    } catch (failure) {
      cell.incomplete = {
        head,
        chars: whole.chars ?? null,
        file_id: whole.file_id || null,
        why: summarizeError(failure),
      }
    }
  }

  await Promise.all(values.map(complete))
}
