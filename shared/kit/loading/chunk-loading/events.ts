import { pageWindow } from '../../pages/page-window'

/** The window events of chunk loading, each with its `detail`. */
export interface ChunkLoadEvents {
  'orvek:chunk-load-error': { message: string; offline: boolean; standIn: boolean; source: string }
  'orvek:chunk-load-recovered': { source: string }
  'orvek:code-load-face': { shown: boolean }
}

export function announce<Name extends keyof ChunkLoadEvents>(name: Name, detail: ChunkLoadEvents[Name]): void {
  pageWindow()?.dispatchEvent(new CustomEvent(name, { detail }))
}

export function announceChunkLoadRecovered(source: string): void {
  announce('orvek:chunk-load-recovered', { source })
}

/** Tells whoever draws a face for code that is loading whether it shows. */
export function announceCodeLoadFace(shown: boolean): void {
  announce('orvek:code-load-face', { shown })
}
