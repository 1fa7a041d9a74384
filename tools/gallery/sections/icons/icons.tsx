/*
 * Lays out the icons by where they come from: whole modules of glyphs, bare stroke paths, the
 * marks and the icons found by name. Modules go through one helper that picks out their
 * components, so a new glyph appears here without being listed. The names to look up are a fixed
 * list, which a gallery switch can stretch to 500. The last sample takes its name from a text
 * field.
 */
import {
  BulbSparkGlyph,
  CUSTOM_MARK_NAMES,
  CubeFrameGlyph,
  DynamicIcon,
  glyphSvgProps,
  IconResolver,
  ListRowsGlyph,
  NodeRaysCountGlyph,
  NodeRaysGlyph,
  OrvekLogo,
  STROKE_ICON_PATHS,
  TwinPeaksGlyph,
} from '@quendal/icons'
import * as glyphs from '@quendal/icons/glyphs'
import * as icons15 from '@quendal/icons/icons-15'
import { type ComponentType, useState } from 'react'
import { Example } from '../../example'
import { useSwitches } from '../../switches'

export const title = 'Icons'

/**
 * Mixes spellings, with dashes, in capitals and with `Lucide` before and `Icon` behind, and adds
 * two names that are no icons. `toString` is there because every plain object inherits it, so a
 * careless lookup in a table would find a function.
 */
const NAMES = ['database', 'arrow-right', 'Users', 'AlertCircle', 'LucideMapPinIcon', 'bot', 'no-such-icon', 'toString']

/** The components among a module's exports. */
function drawn(exports: Record<string, unknown>, className?: string) {
  // A module also exports helpers and constants. A capital letter and the type function mark a
  // component here; one wrapped in `memo` or `forwardRef` is an object and would be left out.
  return Object.entries(exports)
    .filter(([name, value]) => /^[A-Z]/.test(name) && typeof value === 'function')
    .map(([name, value]) => {
      // Needs its capital letter, as JSX takes a lowercase tag for an HTML element. Without a
      // `className` the icon keeps its own size.
      const Icon = value as ComponentType<{ className?: string }>
      return (
        <span key={name} title={name}>
          <Icon className={className} />
        </span>
      )
    })
}

export default function Icons() {
  // Goes to the three icons at each key press, so they are also asked for half-written names on
  // the way.
  const [typed, setTyped] = useState('calendar-check')
  // The eight names repeat: place 8 is `database` again, and the last place, 499, is
  // `AlertCircle`, as 499 leaves 3 when divided by 8. Because of the repeats the list below takes
  // the place as its key and not the name.
  const names = useSwitches().many ? Array.from({ length: 500 }, (_, index) => NAMES[index % NAMES.length]) : NAMES
  return (
    <>
      <Example title="Own glyphs" className="gap-3">
        {drawn(glyphs, 'size-icon-xl')}
        {Object.entries(STROKE_ICON_PATHS).map(([name, paths]) => (
          <svg key={name} {...glyphSvgProps(name, { className: 'size-icon-xl' })} aria-hidden>
            {paths.map((path) => (
              <path key={path} d={path} />
            ))}
          </svg>
        ))}
      </Example>
      <Example title="15 px" className="gap-3">
        {drawn(icons15)}
      </Example>
      <Example title="Of the built page" className="gap-3">
        {drawn({ OrvekLogo, NodeRaysGlyph, BulbSparkGlyph, CubeFrameGlyph, TwinPeaksGlyph, ListRowsGlyph })}
        {[7, 42, 128].map((count) => (
          <NodeRaysCountGlyph key={count} count={count} />
        ))}
      </Example>
      <Example title="Marks" className="gap-3">
        {CUSTOM_MARK_NAMES.map((name) => (
          <DynamicIcon key={name} name={name} size={6} />
        ))}
      </Example>
      <Example title="By name" note="What is not found draws the bolt." className="gap-x-5">
        {[...names.entries()].map(([place, name]) => (
          <span key={place} className="flex items-center gap-1.5 text-callout">
            <IconResolver iconName={name} />
            {name}
          </span>
        ))}
      </Example>
      <Example title="In a colour and a size" className="gap-3">
        <input
          aria-label="Icon name"
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
          className="focus-ring h-control min-w-0 rounded-control border bg-control px-2.5"
        />
        <DynamicIcon name={typed} />
        <DynamicIcon name={typed} color="Emerald" size={6} />
        <DynamicIcon name={typed} color="#d9480f" size={9} />
      </Example>
    </>
  )
}
