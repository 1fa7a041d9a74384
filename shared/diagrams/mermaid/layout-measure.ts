export interface LayoutFindings {
  readonly overlaps: readonly unknown[]
  readonly outOfBounds: readonly unknown[]
  readonly text: readonly { readonly clipped?: boolean }[]
}

interface LayoutMeasure {
  measure(drawing: SVGSVGElement): LayoutFindings
}

declare module '@quendal/rich-content/store' {
  interface HostCapabilities {
    loadLayoutMeasure(): Promise<LayoutMeasure>
  }
}
