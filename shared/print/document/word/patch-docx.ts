import { loadZipLibrary } from '@quendal/workbook/zip'

const TEXT_PART = 'word/document.xml'
const BOOKMARK = /(<w:bookmark(Start|End)\b[^>]*?\bw:id=")\d+(")/g

/** Bookmarks counted from 1 in their order, so that the same document gives the same file. Each ends before the next begins. */
export function renumberBookmarks(xml: string): string {
  let count = 0
  let open: number | undefined
  return xml.replace(BOOKMARK, (_, before: string, kind: string, after: string) => {
    const id = kind === 'End' && open !== undefined ? open : ++count
    open = kind === 'Start' ? id : undefined
    return before + id + after
  })
}

/** The file with its bookmarks renumbered. */
export async function patchDocx(bytes: Uint8Array): Promise<Uint8Array> {
  const { strFromU8, strToU8, unzipSync, zipSync } = await loadZipLibrary()
  const parts = unzipSync(bytes)
  const text = parts[TEXT_PART]
  if (!text) return bytes
  return zipSync({ ...parts, [TEXT_PART]: strToU8(renumberBookmarks(strFromU8(text))) })
}
