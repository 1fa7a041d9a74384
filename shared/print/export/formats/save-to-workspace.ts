import { safeFileName, svgBlob } from '@quendal/kit/download'
import { readHostCapability } from '@quendal/rich-content/store'

interface FileUpload {
  readonly kind: 'blob'
  readonly blob: Blob
  readonly fileName: string
}

declare module '@quendal/rich-content/store' {
  interface HostCapabilities {
    /** Keeps a file among the person's own, and answers its record. */
    uploadToFiles(
      upload: FileUpload,
      options: { readonly folderPath: string; readonly metadata: Readonly<Record<string, string>> },
    ): Promise<unknown>
  }
}

export interface DrawnDiagram {
  readonly svg: string
  /** The text that it was drawn from. */
  readonly source: string
  readonly title?: string
}

/** Keeps a diagram and its source among the person's files. */
export async function saveToWorkspace({ svg, source, title }: DrawnDiagram) {
  const upload = readHostCapability('uploadToFiles')
  if (!upload) throw new Error("Saving to your files isn't available in this app yet")
  const options = { folderPath: 'Diagrams', metadata: { source: 'mermaid-block', ...(title && { title }) } }
  const save = (blob: Blob, extension: string) =>
    upload({ kind: 'blob', blob, fileName: safeFileName(title, extension) }, options)
  return {
    svgFile: await save(svgBlob(svg), 'svg'),
    sourceFile: await save(new Blob([source], { type: 'text/plain;charset=utf-8' }), 'mmd'),
  }
}
