import { createGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { organizationColor } from './color'

export interface PersonMarkProps {
  id?: string | null
  name?: string | null
  photoUrl?: string | null
  /** Who it is, for those who don't see the mark. */
  label: string
  /** In pixels. */
  size?: number
}

const UserRoundGlyph = /* @__PURE__ */ createGlyph('user-round', [
  ['circle', { cx: 12, cy: 8, r: 5 }],
  ['path', { d: 'M20 21a8 8 0 0 0-16 0' }],
])

/** A person's photo, else the first letter of the name on a circle of the person's colour. */
export function PersonMark({ id, name, photoUrl, label, size = 24 }: PersonMarkProps) {
  const [failedUrl, setFailedUrl] = useState<string>()
  const circle = {
    'data-slot': 'person-mark',
    className: 'inline-grid shrink-0 place-items-center overflow-hidden rounded-full bg-muted align-top',
  }
  const box = { width: size, height: size }

  if (photoUrl && photoUrl !== failedUrl) {
    return (
      <span {...circle} style={box}>
        <img
          src={photoUrl}
          alt={label}
          draggable={false}
          referrerPolicy="no-referrer"
          className="size-full object-cover"
          onError={() => setFailedUrl(photoUrl)}
        />
      </span>
    )
  }

  const named = { role: 'img', 'aria-label': label, title: label }
  const [initial] = name?.trim() ?? ''
  if (!initial) {
    return (
      <span {...circle} {...named} style={box}>
        <UserRoundGlyph size={Math.round(size * 0.6)} className="text-muted-foreground" />
      </span>
    )
  }
  const text = { fontSize: Math.round(size * 0.46), lineHeight: 1, fontWeight: 600 }
  return (
    <span {...circle} {...named} style={{ ...box, ...text, ...organizationColor(id || name || label) }}>
      {initial.toUpperCase()}
    </span>
  )
}
