import { hasErrorProblem } from '@quendal/content-ir/envelope-problems'
import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { Button } from '@quendal/design-system/control-button'
import { ErrorActions } from '@quendal/design-system/errors/host-slots'
import { BracesGlyph, type Glyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { capitalize } from '@quendal/kit/capitalize'
import { parseJson } from '@quendal/kit/parse-json'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { JsonViewer } from '@quendal/rich-content/blocks/app-bindings/json-viewer'
import { useFixItBarHeldAbove } from '@quendal/rich-content/blocks/fix-it-bar'
import type { StructuredValueTabsProps } from '@quendal/rich-content/blocks/plain-faces'
import { type ReactNode, useMemo, useState } from 'react'
import { jsonTextOf } from '../../source/json-text/format'

const MAX_HEIGHT = 448

const SEVERITY_TONES = {
  error: 'text-destructive-ink',
  warning: 'text-warning-ink',
  info: 'text-muted-foreground',
} as const

/** What a value is called that is only a wrapper around one member. */
function singleKeyLabel(value: unknown): string | undefined {
  const [key, ...others] = isPlainRecord(value) ? Object.keys(value) : []
  if (key === undefined || others.length > 0) return undefined
  return capitalize(key.replace(/[_-]+/g, ' ').trim()) || undefined
}

/** A value as it is usually shown, with small switches to its problems and its JSON. */
export function StructuredValueTabs({ value, raw, header, problems = [], children }: StructuredValueTabsProps) {
  const [chosen, setChosen] = useState<'preview' | 'json' | 'errors'>('preview')
  const isJsonOffered = !useFixItBarHeldAbove()
  const count = problems.length
  // What is open goes when its switch does, or there would be no way back.
  const isOffered = { preview: true, json: isJsonOffered, errors: count > 0 }[chosen]
  const tab = isOffered ? chosen : 'preview'
  const toggle = (name: typeof tab) => setChosen(tab === name ? 'preview' : name)
  return (
    <div className="relative min-w-0">
      <div className="absolute end-0 top-0 z-10 flex items-center gap-0.5">
        {count > 0 && (
          <TabToggle
            active={tab === 'errors'}
            label={`View ${count} problem${count === 1 ? '' : 's'}`}
            icon={TriangleAlertGlyph}
            glyphTone={hasErrorProblem(problems) ? 'text-destructive-ink' : 'text-warning-ink'}
            onClick={() => toggle('errors')}
          />
        )}
        {isJsonOffered && (
          <TabToggle active={tab === 'json'} label="View JSON" icon={BracesGlyph} onClick={() => toggle('json')} />
        )}
      </div>
      {header}
      {tab === 'preview' && children}
      {tab === 'errors' && <Problems problems={problems} />}
      {tab === 'json' && <ValueAsJson value={value} raw={raw} />}
    </div>
  )
}

/** The text that a value was read from has digits that the value has lost, so it is shown wherever the two agree. */
function ValueAsJson({ value, raw = '' }: Pick<StructuredValueTabsProps, 'value' | 'raw'>) {
  const isSource = useMemo(() => value === undefined || value === null || saysTheSame(raw, value), [value, raw])
  return (
    // Below the switches, which would lie over the viewer's own buttons.
    <div data-structured-json="" className="pt-7">
      <JsonViewer
        {...(isSource ? { text: raw } : { value })}
        label={singleKeyLabel(value)}
        readOnly
        maxHeight={MAX_HEIGHT}
      />
    </div>
  )
}

/** Members may stand in another order. */
function saysTheSame(text: string, value: unknown): boolean {
  const read = parseJson(text)
  return read !== undefined && jsonTextOf(read, { sortKeys: true }) === jsonTextOf(value, { sortKeys: true })
}

interface TabToggleProps {
  active: boolean
  label: string
  icon: Glyph
  glyphTone?: string
  onClick(): void
}

function TabToggle({ active, label, icon: Icon, glyphTone, onClick }: TabToggleProps): ReactNode {
  const words = active ? 'Back to preview' : label
  return (
    <Button
      variant="quiet"
      placement="cell-glyph"
      icon={<Icon className={active ? undefined : glyphTone} />}
      pressed={active}
      aria-label={words}
      title={words}
      onClick={onClick}
    />
  )
}

const Problems = ({ problems }: Required<Pick<StructuredValueTabsProps, 'problems'>>) => (
  <ChatClamp maxHeight={MAX_HEIGHT}>
    <div className="rounded-group border border-border bg-muted/40 px-3 py-2 pe-16">
      <ul className="flex flex-col gap-1.5 text-callout">
        {problems.map(({ code, message, path, severity }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: problems may be alike, and the list is only replaced as a whole.
          <li key={index} className="flex items-start gap-1.5">
            <TriangleAlertGlyph className={`orvek-line-icon-sm ${SEVERITY_TONES[severity]}`} />
            <span className="wrap-anywhere min-w-0">
              <code className="rounded bg-muted px-1 font-mono text-footnote">{path ? `${code} @ ${path}` : code}</code>{' '}
              {message}
            </span>
          </li>
        ))}
      </ul>
      <ErrorActions origin="rich-content/StructuredValueTabs" />
    </div>
  </ChatClamp>
)
