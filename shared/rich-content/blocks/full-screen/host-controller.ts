/** The host's own way to show a view full screen. Without `open` it only says whether that is possible. */
export interface HostFullScreen {
  readonly available: boolean
  readonly active?: boolean
  open?(view: { readonly blockId: string | null }): void
  close?(view: { readonly blockId: string | null }): void
}
