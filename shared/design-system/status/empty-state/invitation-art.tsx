import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import type { IconSource } from '@quendal/design-system/draw-icon'
import { ownValue } from '@quendal/kit/own-value'
import { cardIcon } from './card-parts'

function Line({ width, className }: { width: number; className?: string }) {
  return <div className={cn('h-2 rounded-full bg-fill-tertiary', className)} style={{ width: `${width}%` }} />
}

const hero = <div className="h-20 rounded-lg bg-linear-to-br from-primary/70 to-brand-secondary/40" />
const block = <div className="h-10 flex-1 rounded-md bg-fill" />
const dot = <div className="size-2 rounded-full bg-fill-tertiary" />

const windowBar = (
  <div className="-mx-4 -mt-4 flex items-center gap-1.5 border-b px-4 py-2.5">
    {dot}
    {dot}
    {dot}
    <Line width={36} className="ms-3 bg-fill" />
  </div>
)

const DRAWINGS = {
  rows: [62, 44, 70, 52].map((width) => (
    <div key={width} className="flex items-center gap-3 py-1">
      <div className="size-5 shrink-0 rounded-md bg-primary/20" />
      <div className="flex-1">
        <Line width={width} />
      </div>
      <Line width={12} className="bg-fill" />
    </div>
  )),
  site: (
    <>
      {windowBar}
      {hero}
      <Line width={72} />
      <Line width={48} />
      <div className="flex gap-2">
        {block}
        {block}
        {block}
      </div>
    </>
  ),
  mail: (
    <>
      {windowBar}
      <Line width={56} className="h-2.5 bg-foreground/30" />
      {hero}
      <Line width={88} />
      <Line width={64} />
      <Line width={28} className="h-6 rounded-md bg-primary" />
    </>
  ),
}

export type ArtKind = WordOf<typeof DRAWINGS>

export interface ArtChip {
  icon: IconSource
  label: string
}

/** A sketch of what the page will hold. */
export function InvitationArt({ kind, chips }: { kind: ArtKind; chips: readonly ArtChip[] }) {
  return (
    <div
      data-invitation-art={kind}
      aria-hidden
      className="flex flex-col gap-4 rounded-panel bg-primary/8 p-[clamp(0.5rem,7%,1.75rem)]"
    >
      <div className="flex flex-col gap-3 overflow-hidden rounded-group bg-card p-4 shadow-raised">
        {ownValue(DRAWINGS, kind) ?? DRAWINGS.rows}
      </div>
      {chips.length > 0 && (
        <div className="flex flex-wrap justify-center gap-2">
          {chips.map(({ icon, label }) => (
            <span
              key={label}
              className="flex max-w-full items-center gap-1.5 rounded-full bg-card px-2.5 py-1 font-medium text-footnote shadow-control"
            >
              {cardIcon(icon, 'size-3.5 shrink-0 text-primary-ink')}
              <span className="truncate">{label}</span>
            </span>
          ))}
        </div>
      )}
    </div>
  )
}
