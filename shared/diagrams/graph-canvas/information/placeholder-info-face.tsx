/*
 * Stands in for an information box whose spec_type has no registered face. It shows the label and
 * the kind of content, and keeps both handles so that lines can still reach and leave the box.
 */
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import type { NodeFace } from '../edit-marks/with-edit-marks'
import { textIn } from './face-options'
import { InfoHandles } from './info-handles'

const TYPE_LABELS = {
  'info.note': 'Note',
  'info.frame': 'Frame',
  'info.media': 'Media',
  'info.kind': 'Content',
  'info.record': 'Record',
}

/** An information box that this canvas has no face for. */
export const PlaceholderInfoFace: NodeFace = ({ data, selected }) => {
  // With no label, the type name fills both lines: "info.media" gives "Media" above "Media · not
  // shown here".
  const typeLabel = ownValue(TYPE_LABELS, data.spec_type) ?? 'Information'
  return (
    <div
      className={cn(
        'flex min-w-40 flex-col gap-0.5 rounded-md border border-dashed bg-card p-2',
        selected && 'ring-2 ring-primary',
      )}
      data-info-face="stand-in"
      data-info-spec={data.spec_type ?? ''}
    >
      <span className="truncate text-body" dir="auto">
        {textIn(data.label) || typeLabel}
      </span>
      <span className="text-caption text-muted-foreground">{typeLabel} · not shown here</span>
      <InfoHandles />
    </div>
  )
}
