import { KindDataGate } from '@quendal/rich-content/blocks/app-bindings/kinds'
import type { ReactNode } from 'react'

/** Loaded by itself, since few snippets hold a value of a kind. */
export default function SnippetKindGate({ value, children }: { value: unknown; children: ReactNode }) {
  return (
    <KindDataGate component="InlineCodeSnippet" data={value}>
      {children}
    </KindDataGate>
  )
}
