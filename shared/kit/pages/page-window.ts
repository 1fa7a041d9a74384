// The desktop process imports the kit too, and is compiled without the DOM's types. So the few things that the
// kit's plain modules do with a page are declared here.

export interface PageElement extends EventTarget {
  readonly style: { setProperty(name: string, value: string): void }
  readonly parentNode: unknown
  readonly isConnected: boolean
  readonly ownerDocument: PageDocument
  readonly scrollHeight: number
  readonly clientHeight: number
  scrollTop: number
  textContent: string | null
  setAttribute(name: string, value: string): void
  append(...children: (PageElement | string)[]): void
  prepend(...children: (PageElement | string)[]): void
  remove(): void
  contains(other: PageElement | null): boolean
  focus(options?: { readonly preventScroll?: boolean }): void
}

export interface PageDocument extends EventTarget {
  readonly body: PageElement | null
  readonly activeElement: PageElement | null
  readonly visibilityState: string
  createElement(tag: string): PageElement
}

/** The DOM's `Window` wherever that type exists. */
export type OpenedWindow = typeof globalThis extends { open(): infer Opened }
  ? NonNullable<Opened>
  : { opener: unknown }

export interface PageWindow extends EventTarget {
  readonly document: PageDocument
  readonly location: { readonly href: string; readonly origin: string; readonly search: string }
  open(address: string, target?: string, features?: string): OpenedWindow | null
  reportError?(error: unknown): void
}

/** The page's window; nothing in the desktop process and in workers. */
export function pageWindow(): PageWindow | undefined {
  return (globalThis as { window?: unknown }).window as PageWindow | undefined
}
