/*
 * Draws a page of settings groups from the design system, with sample data held in React state and
 * nothing stored elsewhere. The default export stacks a banner, three independent groups and a
 * long run of numbered rows. Each group owns its state, so a change in one leaves the others
 * alone. The deletion group is the only one with a sequence: a button opens the dialog, the dialog
 * calls an async handler, and that handler either throws or closes it.
 */
import { ControlBadge } from '@quendal/design-system/badge'
import { Checkbox } from '@quendal/design-system/checkbox'
import { openColorPickerDialog } from '@quendal/design-system/color-picker'
import { ConfirmDelete } from '@quendal/design-system/confirm'
import { Button } from '@quendal/design-system/control-button'
import { Field } from '@quendal/design-system/fields'
import {
  DangerZone,
  DeleteButton,
  OnOffMark,
  PromoBanner,
  RowGroup,
  SettingAddRow,
  SettingItemRow,
  SettingNavRow,
  SettingRow,
} from '@quendal/design-system/settings'
import { BoxesGlyph, WebhookGlyph, ZapGlyph } from '@quendal/icons/glyphs'
import { PersonIcon15 } from '@quendal/icons/icons-15'
import { toast } from '@quendal/kit/notify'
import { useId, useRef, useState } from 'react'
import { FiveHundred, work } from '../../samples'

export const title = 'Settings'

function General() {
  // One generated prefix serves both labelled controls. It keeps each htmlFor paired with its
  // control's id, and keeps the ids apart from those of another copy of this group on the same
  // page.
  const id = useId()
  // Feeds the line under the label, the dot on the button and the picker's starting value. When
  // the dialog resolves to null or undefined, the ?? puts back the colour held at the time of the
  // click, so leaving without a choice changes nothing.
  const [color, setColor] = useState('#0f766e')
  return (
    <RowGroup title="General">
      <SettingRow label="Name" htmlFor={`${id}-name`}>
        <Field id={`${id}-name`} defaultValue="Northwind" />
      </SettingRow>
      <SettingRow label="Colour" line={color}>
        <Button
          icon={<span className="size-3.5 shrink-0 rounded-full" style={{ backgroundColor: color }} />}
          onClick={async () => setColor((await openColorPickerDialog({ value: color })) ?? color)}
        >
          Pick a colour
        </Button>
      </SettingRow>
      <SettingRow
        label="Weekly summary"
        line="The last one could not be sent."
        lineTone="warning"
        htmlFor={`${id}-summary`}
      >
        <Checkbox id={`${id}-summary`} defaultChecked />
      </SettingRow>
      <SettingRow label="Backups">
        <OnOffMark on label="Daily" tone="success" />
        <OnOffMark on={false} label="Hourly" />
      </SettingRow>
      <SettingNavRow
        icon={<BoxesGlyph />}
        tone="primary"
        label="Plan"
        line="Renews in March"
        value="Team"
        onClick={work}
      />
      <SettingNavRow icon={<WebhookGlyph />} tone="amber" label="Webhooks" value="2 failing" valueTone="danger" />
    </RowGroup>
  )
}

function Members() {
  // A name is React key, label and selection value at once, so names have to differ. A new guest
  // takes the last three digits of the clock: a time ending in 042 gives "Guest 42".
  const [members, setMembers] = useState(['Mara Lind', 'Omar Haddad', 'يوسف الحسن'])
  // One string holds the selection, so selecting a row deselects the one before it.
  const [selected, setSelected] = useState('Mara Lind')
  return (
    <RowGroup title="Members">
      {members.map((name) => (
        <SettingItemRow
          key={name}
          label={name}
          icon={<PersonIcon15 />}
          tokens={<ControlBadge>Editor</ControlBadge>}
          selected={selected === name}
          selectLabel={`Select ${name}`}
          onSelectedChange={(on) => setSelected(on ? name : '')}
          removeLabel={`Remove ${name}`}
          onRemove={() => setMembers(members.filter((other) => other !== name))}
        />
      ))}
      <SettingAddRow label="Add a member" onClick={() => setMembers([...members, `Guest ${Date.now() % 1000}`])} />
    </RowGroup>
  )
}

function Deletion() {
  const [asking, setAsking] = useState(false)
  // Counts the attempts in a ref, because the number has to outlive re-renders and is never drawn.
  const tries = useRef(0)

  async function deleteProject(): Promise<void> {
    await work()
    // The counter goes up before the throw, so a failed attempt counts too. The first call sees 0
    // and throws, the second sees 1 and goes through, the third sees 2 and throws again. A throw
    // skips the lines below, so asking stays true, and the rejected promise carries the message to
    // the dialog.
    if (tries.current++ % 2 === 0) throw new Error('The project is being exported. Try again in a moment.')
    setAsking(false)
    toast.success('The project was deleted')
  }

  return (
    <DangerZone>
      <SettingRow label="Delete this project" line="It fails the first time, and works the second.">
        <DeleteButton aria-label="Delete the project" onClick={() => setAsking(true)} />
      </SettingRow>
      <ConfirmDelete
        open={asking}
        onOpenChange={setAsking}
        title="Delete “Northwind”?"
        cost="Its 214 records and their files go with it."
        confirmLabel="Delete"
        onConfirm={deleteProject}
      />
    </DangerZone>
  )
}

export default function Settings() {
  return (
    <div className="flex max-w-xl flex-col gap-6">
      <PromoBanner
        icon={<ZapGlyph />}
        eyebrow="New"
        title="Automations"
        line="Let routine work run by itself."
        chips={<ControlBadge tone="primary">Beta</ControlBadge>}
        action={<Button>Try it</Button>}
      />
      <General />
      <Members />
      <Deletion />
      <FiveHundred className="gap-0" draw={(number) => <SettingNavRow label={`Setting ${number}`} value={number} />} />
    </div>
  )
}
