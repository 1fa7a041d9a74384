import { addressWithScripts, documentFile } from '@quendal/kit/own-scripts'
import { useLayoutEffect, useState } from 'react'

interface DocumentFrame {
  /** The key of the frame element. Another document gets another frame, since an old one keeps what it has begun. */
  readonly frameKey: number
  /** Nothing until the document has an address; the frame is drawn from then on. */
  readonly sourceProps: { readonly src: string; readonly onLoad: () => void } | undefined
}

/**
 * Puts a document into an iframe. It gets an address of its own: a `srcdoc` would tell it the address of the page around,
 * which for a built page is a path with the name of the person's folder.
 */
export function useDocumentFrame(
  frameRef: { readonly current: HTMLIFrameElement | null },
  html: string,
  { onLoad }: { readonly onLoad?: (frame: HTMLIFrameElement) => void } = {},
): DocumentFrame {
  const [shown, setShown] = useState<{ readonly html: string; readonly src: string; readonly frameKey: number }>()
  useLayoutEffect(() => {
    const src = addressWithScripts(documentFile(html))
    setShown((last) => ({ html, src, frameKey: (last?.frameKey ?? 0) + 1 }))
    return () => URL.revokeObjectURL(src)
  }, [html])
  return {
    frameKey: shown?.frameKey ?? 0,
    sourceProps:
      shown?.html === html
        ? {
            src: shown.src,
            onLoad: () => {
              if (frameRef.current) onLoad?.(frameRef.current)
            },
          }
        : undefined,
  }
}
