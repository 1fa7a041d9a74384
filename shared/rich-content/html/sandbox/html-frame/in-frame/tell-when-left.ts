import type { TellParent } from './tell-parent'

/** The page around keeps what it draws over the frame until it hears that the framed page has gone. */
export function tellWhenLeft(tell: TellParent, leftMessage: string): void {
  addEventListener('pagehide', () => tell({ type: leftMessage }))
}
