/** What the page uses of the library that turns texts into drawings. */
export interface MermaidLibrary {
  initialize(config: MermaidConfiguration): void
  /** Answers false for a text that it can't read. Unless errors are suppressed, it says why, by throwing. */
  parse(source: string, options?: { readonly suppressErrors?: boolean }): Promise<unknown>
  /** The id becomes that of the drawing. */
  render(id: string, source: string): Promise<{ readonly svg: string }>
  registerLayoutLoaders(loaders: readonly unknown[]): void
}

export type MermaidConfiguration = Readonly<Record<string, unknown>>

declare module '@quendal/rich-content/store' {
  interface HostCapabilities {
    loadMermaid(): Promise<MermaidLibrary>
    /** Further ways to lay diagrams out. */
    loadMermaidElk(): Promise<readonly unknown[]>
  }
}

/** No repair of the text helps: it was too much for the library. */
export class UndrawableDiagramError extends Error {
  override readonly name = 'UndrawableDiagramError'
}
