import { globalSlot } from '@quendal/kit/global-slot'
import { useEffect, useSyncExternalStore } from 'react'
import { type IconComponent, isComponent } from '../icon-component'

type RecordTypeGlyph = (type: string) => IconComponent | null | undefined

interface RecordTypeIcons {
  load?: () => Promise<RecordTypeGlyph>
  loading?: boolean
  glyphOf?: RecordTypeGlyph
  readonly listeners: Set<() => void>
}

const icons = () => globalSlot<RecordTypeIcons>('quendal.icons.record-type-icons', () => ({ listeners: new Set() }))

async function loadOnce(): Promise<void> {
  const slot = icons()
  const { load } = slot
  if (!load || slot.loading || slot.glyphOf) return
  slot.loading = true
  try {
    const glyphOf = await load()
    if (slot.load !== load) return
    slot.glyphOf = glyphOf
    for (const listener of slot.listeners) listener()
  } catch (error) {
    console.error('@quendal/icons: the record-type icon list did not load', error)
  } finally {
    // After a failure the next icon that is drawn tries again.
    if (slot.load === load) slot.loading = false
  }
}

/** The records UI says here how the glyphs of record types are loaded. Until then every icon draws its fallback. */
export function setRecordTypeIcons(load: (() => Promise<RecordTypeGlyph>) | undefined): void {
  const slot = Object.assign(icons(), { load, loading: false, glyphOf: undefined })
  if (slot.listeners.size > 0) loadOnce()
}

function subscribe(listener: () => void): () => void {
  icons().listeners.add(listener)
  return () => void icons().listeners.delete(listener)
}

const loadedList = () => icons().glyphOf

export interface RecordTypeIconProps {
  type: string
  className?: string
  fallback?: IconComponent
}

/** The icon that a record type stores for itself. */
export function RecordTypeIcon({ type, className, fallback }: RecordTypeIconProps) {
  const glyphOf = useSyncExternalStore(subscribe, loadedList, loadedList)
  useEffect(() => void loadOnce(), [])
  // A list that looks a word up in a plain record finds a function under "constructor", but that is no icon.
  const found = type in Object.prototype ? undefined : glyphOf?.(type)
  const Glyph = isComponent(found) ? found : fallback
  return Glyph ? <Glyph {...(className && { className })} /> : null
}
