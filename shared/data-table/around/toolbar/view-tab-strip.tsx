import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { useScrollEdgeAttributes } from '@quendal/design-system/scroll-fade/use-scroll-mask-fade'
import { PlusGlyph, XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { outdatePresses } from '@quendal/kit/presses/outdated-presses'
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react'

export interface ViewTab {
  readonly id: string
  readonly label: string
  readonly count?: number
  /** It stands there for good, under its own name. */
  readonly isFixed?: boolean
}

interface ViewTabStripProps {
  tabs: readonly ViewTab[]
  activeId: string
  onSelect(id: string): void
  onAdd(): void
  onClose(id: string): void
  onRename(id: string, label: string): void
  /** Stands at the strip's end. */
  related?: ReactNode
  /** A tab whose name is to be edited from now on. */
  editingId?: string
  onEditCancel?(id: string): void
  onEditDone?(): void
  closable?: boolean
  closeLabel?: string
  addHint?: string
  renameable?: boolean
}

const STEPS: Readonly<Record<string, (at: number, count: number) => number>> = {
  ArrowRight: (at, count) => (at + 1) % count,
  ArrowLeft: (at, count) => (at - 1 + count) % count,
  Home: () => 0,
  End: (_, count) => count - 1,
}

/** The key that leads the other way where text runs from right to left. */
const MIRRORED: Readonly<Record<string, string>> = { ArrowLeft: 'ArrowRight', ArrowRight: 'ArrowLeft' }

const tabElement = (list: Element | null, id: string) =>
  list?.querySelector<HTMLElement>(`[data-view-tab="${CSS.escape(id)}"]`)

/** Tabs that can be added, named and closed. One of them is a tab stop; the arrows lead to the others. */
export function ViewTabStrip(props: ViewTabStripProps) {
  const { tabs, activeId, onSelect, onClose, onRename, related, editingId, onEditCancel, onEditDone } = props
  const { closable = true, closeLabel = 'Close', renameable = true } = props
  const { addHint = 'New view from the current one · double-click a tab to rename' } = props
  const edges = useScrollEdgeAttributes('scroll')
  const list = useRef<HTMLDivElement>(null)

  const [namedId, setNamedId] = useState(editingId)
  const [takenId, setTakenId] = useState(editingId)
  if (editingId !== takenId) {
    setTakenId(editingId)
    if (editingId !== undefined) setNamedId(editingId)
  }

  // A held arrow passes over tabs without applying each of their views.
  const passedId = useRef<string>(undefined)
  const choosePassed = () => {
    const id = passedId.current
    passedId.current = undefined
    if (id !== undefined) onSelect(id)
  }

  const canClose = ({ isFixed }: ViewTab) => closable && tabs.length > 1 && !isFixed
  const canRename = ({ isFixed }: ViewTab) => renameable && !isFixed

  const onKeyDown = (event: KeyboardEvent<HTMLElement>, tab: ViewTab) => {
    if (isImeKey(event) || event.altKey || event.ctrlKey || event.metaKey) return
    const isRtl = getComputedStyle(event.currentTarget).direction === 'rtl'
    const key = (isRtl && MIRRORED[event.key]) || event.key
    const next = tabs[STEPS[key]?.(tabs.indexOf(tab), tabs.length) ?? -1]
    if (next) {
      tabElement(list.current, next.id)?.focus()
      if (event.repeat) passedId.current = next.id
      else onSelect(next.id)
    } else if (key === 'F2' && canRename(tab)) setNamedId(tab.id)
    else if (key === 'Delete' && canClose(tab)) {
      if (!event.repeat) onClose(tab.id)
    } else return
    event.preventDefault()
  }

  const stopNaming = (tab: ViewTab, label: string | null, byKey: boolean) => {
    setNamedId(undefined)
    if (label === null) onEditCancel?.(tab.id)
    else if (label.trim()) onRename(tab.id, label.trim())
    onEditDone?.()
    // The field goes, and the keyboard with it.
    const nextFocus = () =>
      tabElement(list.current, tab.id) ?? list.current?.querySelector<HTMLElement>('[tabindex="0"]')
    if (byKey) setTimeout(() => nextFocus()?.focus())
  }

  return (
    <div data-orvek-table-tabs="" className="flex min-w-0 items-center gap-2">
      <div
        ref={useMergedRefs<HTMLDivElement>(list, edges.ref)}
        role="tablist"
        aria-label="Table views"
        data-orvek-control="tabs"
        data-rule="none"
        data-overflow="scroll"
        {...edges.attributes}
        className="orvek-control-tabs"
      >
        {tabs.map((tab) =>
          tab.id === namedId ? (
            <NameField key={tab.id} label={tab.label} onDone={(label, byKey) => stopNaming(tab, label, byKey)} />
          ) : (
            <Tab
              key={tab.id}
              tab={tab}
              isActive={tab.id === activeId}
              closeName={canClose(tab) ? `${closeLabel} ${tab.label}` : undefined}
              shortcuts={[canClose(tab) && 'Delete', canRename(tab) && 'F2'].filter(Boolean).join(' ') || undefined}
              onSelect={() => onSelect(tab.id)}
              onClose={() => onClose(tab.id)}
              onName={() => canRename(tab) && setNamedId(tab.id)}
              onKeyDown={(event) => onKeyDown(event, tab)}
              onLeave={choosePassed}
            />
          ),
        )}
      </div>
      <Button
        variant="quiet"
        size="sm"
        icon={<PlusGlyph />}
        aria-label="New table tab"
        title={addHint}
        onClick={() => props.onAdd()}
      />
      {related && <div className="ms-auto min-w-0">{related}</div>}
    </div>
  )
}

interface TabProps {
  tab: ViewTab
  isActive: boolean
  closeName: string | undefined
  shortcuts: string | undefined
  onSelect(): void
  onClose(): void
  onName(): void
  onKeyDown(event: KeyboardEvent<HTMLElement>): void
  /** A held key was let go, or the keyboard left. */
  onLeave(): void
}

function Tab({ tab, isActive, closeName, shortcuts, onSelect, onClose, onName, onKeyDown, onLeave }: TabProps) {
  return (
    <span
      role="presentation"
      // The closing button is pressed beyond its edge. Without room for that, the strip would fade the last name.
      className="group flex min-w-0 shrink-0 items-center last:pe-[calc((var(--orvek-tap-floor)-1.125rem)/2)]"
    >
      <button
        type="button"
        role="tab"
        data-view-tab={tab.id}
        aria-selected={isActive}
        aria-keyshortcuts={shortcuts}
        tabIndex={isActive ? 0 : -1}
        title={tab.label}
        className="orvek-control-tab"
        onClick={onSelect}
        onDoubleClick={onName}
        onKeyDown={onKeyDown}
        onKeyUp={onLeave}
        onBlur={({ relatedTarget }) => {
          if (!(relatedTarget instanceof Element && relatedTarget.role === 'tab')) onLeave()
        }}
      >
        <span dir="auto" className="max-w-48 truncate">
          {tab.label}
        </span>
        {tab.count !== undefined && <span className="orvek-control-count">{tab.count}</span>}
      </button>
      {closeName && (
        <Button
          variant="quiet"
          placement="reveal-glyph"
          data-reveal-size="sm"
          data-close-tab={tab.id}
          icon={<XGlyph />}
          aria-label={closeName}
          title={closeName}
          // The Delete key does the same.
          aria-hidden
          tabIndex={-1}
          onClick={() => onClose()}
        />
      )}
    </span>
  )
}

/** `onDone` gets no text when the name is to stay as it was. */
function NameField({ label, onDone }: { label: string; onDone(label: string | null, byKey: boolean): void }) {
  const [text, setText] = useState(label)
  const field = useRef<HTMLInputElement>(null)
  const isDone = useRef(false)
  useEffect(() => {
    field.current?.focus()
    // The field stands where the button for a new tab was. Pressed twice, that would take the selection from the name.
    outdatePresses()
  }, [])
  const finish = (name: string | null, byKey = false) => {
    // The field also loses the keyboard when it goes.
    if (isDone.current) return
    isDone.current = true
    onDone(name, byKey)
  }
  return (
    <Input
      ref={field}
      width="md"
      aria-label="Tab name"
      placeholder="Name this view"
      value={text}
      className="my-0.5 shrink-0"
      onFocus={({ target }) => target.select()}
      onChange={({ target }) => setText(target.value)}
      onBlur={() => finish(text)}
      onKeyDown={(event) => {
        // The keys belong to the name, and a dialog around the table stays open.
        event.stopPropagation()
        if (isImeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return
        event.preventDefault()
        finish(event.key === 'Enter' ? text : null, true)
      }}
    />
  )
}
