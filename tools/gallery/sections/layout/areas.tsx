/*
 * Shows ways to move between parts of an app: a rail of areas, a switch between modes and an
 * accordion in two sizes. The rail and the mode switch are controlled, so a press reaches the
 * state here and comes back as the marked item. The accordions keep their own state, and opening
 * an item in one leaves the other alone.
 */
import { Accordion, AccordionContent, AccordionItem, AccordionTrigger } from '@quendal/design-system/accordion'
import { AppRail, AppRailAvatar, AppRailGroup, AppRailItem, AppRailSpacer } from '@quendal/design-system/app-rail'
import { Badge } from '@quendal/design-system/badge'
import { ModeSwitch } from '@quendal/design-system/mode-switch'
import {
  AppWindowGlyph,
  ArchiveGlyph,
  BoxesGlyph,
  EyeGlyph,
  PencilGlyph,
  SettingsGlyph,
  StarGlyph,
} from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Areas and modes'

/**
 * The label is also the key and the value that is compared with the chosen area, so two areas may
 * not share one.
 */
const AREAS = [
  { label: 'Orders', icon: <BoxesGlyph /> },
  { label: 'Windows', icon: <AppWindowGlyph /> },
  { label: 'Favourites', icon: <StarGlyph /> },
]

/**
 * Archive has no shortcut, which shows an option with and without one side by side.
 */
const MODES = [
  { value: 'read', label: 'Read', icon: <EyeGlyph />, shortcut: 'R' },
  { value: 'write', label: 'Write', icon: <PencilGlyph />, shortcut: 'W' },
  { value: 'archive', label: 'Archive', icon: <ArchiveGlyph /> },
]

function Rail() {
  // Must start with a label from `AREAS`, or no item is marked. The shortcuts come from the place
  // in the list, so Orders gets 1 and Favourites gets 3; moving an entry changes its key. Windows
  // alone has the warning, though the label for it is handed to each item.
  const [area, setArea] = useState('Orders')
  return (
    <AppRail className="h-80 rounded-group border">
      <AppRailGroup>
        {AREAS.map(({ label, icon }, index) => (
          <AppRailItem
            key={label}
            icon={icon}
            label={label}
            shortcut={String(index + 1)}
            active={area === label}
            attention={label === 'Windows' ? 'warning' : undefined}
            attentionLabel="2 are late"
            onClick={() => setArea(label)}
          />
        ))}
      </AppRailGroup>
      <AppRailSpacer />
      <AppRailItem icon={<SettingsGlyph />} label="Settings" disabled />
      <AppRailAvatar label="AB, Ada Byron" initials="ab" />
    </AppRail>
  )
}

export default function Areas() {
  // Holds one of the values in `MODES`, not a label. Below it, `as const` keeps the sizes as the
  // literals `md` and `sm`, where a plain array would give a string. In both accordions the second
  // item, Payment, is the disabled one, and the type `multiple` lets several items be open at
  // once.
  const [mode, setMode] = useState('read')
  return (
    <>
      <Example title="Rail">
        <Rail />
      </Example>
      <Example title="Modes">
        <ModeSwitch value={mode} onValueChange={setMode} options={MODES} />
      </Example>
      {(['md', 'sm'] as const).map((size) => (
        <Example key={size} title={`Accordion, ${size}`}>
          <Accordion type="multiple" size={size} className="w-full max-w-lg">
            {['Delivery', 'Payment', LONG_NAME].map((name, index) => (
              <AccordionItem key={name} value={name}>
                <AccordionTrigger disabled={index === 1} rightElements={<Badge variant="neutral">{index + 1}</Badge>}>
                  {name}
                </AccordionTrigger>
                <AccordionContent>Each order leaves the house on the day after it came in.</AccordionContent>
              </AccordionItem>
            ))}
          </Accordion>
        </Example>
      ))}
    </>
  )
}
