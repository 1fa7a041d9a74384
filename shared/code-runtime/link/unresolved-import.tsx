import { TriangleAlertGlyph } from '@quendal/icons/glyphs'
import type { ComponentType, ReactNode } from 'react'

/** A name that nothing supplies, and the path it was to come from; without one for a name that is not imported. */
export interface UnresolvedImportRecord {
  readonly identifier: string
  readonly importPath: string | null
}

/** Tells the component that stands for a missing one from real ones. */
const MARK = Symbol.for('orvek.sandbox.unresolvedImport')

/** Stands where a missing component would be drawn, and says so. */
export function UnresolvedImport(
  identifier: string,
  importPath: string | null = null,
): ComponentType<{ children?: ReactNode }> {
  const words = `Not found: ${identifier}${importPath === null ? '' : ` in "${importPath}"`}`
  const Note = ({ children }: { children?: ReactNode }) => (
    <>
      <span
        role="note"
        title={words}
        aria-label={words}
        data-unresolved-import={identifier}
        data-import-path={importPath ?? undefined}
        className="inline-flex items-center gap-1 rounded-control border border-destructive border-dashed px-1 font-mono text-caption"
      >
        <TriangleAlertGlyph size={10} aria-hidden />
        {identifier}
      </span>
      {children}
    </>
  )
  Note.displayName = `UnresolvedImport(${identifier})`
  const record: UnresolvedImportRecord = { identifier, importPath }
  return Object.defineProperty(Note, MARK, { value: record })
}
