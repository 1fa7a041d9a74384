import type { ReactNode } from 'react'
import { KindDataGate } from '../app-bindings/kinds'

/** Loaded by itself, since few snippets hold a value of a kind. */
export default function SnippetKindGate({ value, children }: { value: unknown; children: ReactNode }) {
  return (
    <KindDataGate component="InlineCodeSnippet" data={value}>
      {children}
    </KindDataGate>
  )
}
