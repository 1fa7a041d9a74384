/*
 * Draws a gallery page of pressable cards, collapsible texts and small read-only displays from
 * sample data held in the module. One list of areas feeds two grids, a list and a row of widgets,
 * so an edit to it shows in all four places. State lives in two components: the page holds the
 * tick and the chosen view, while the collapsible texts keep their own record of which are open.
 * Data goes down as props and comes back through change handlers, and the controlled parts move
 * only when that state is set.
 */
import { CollapsibleText, CollapsibleTextGroupControls } from '@quendal/design-system/collapsible-text'
import { Button } from '@quendal/design-system/control-button'
import { EntryRow } from '@quendal/design-system/entry-row'
import { HueCard, HueGrid, HueList, IosWidget } from '@quendal/design-system/hue-cards'
import { IconDropdownMenu } from '@quendal/design-system/icon-dropdown-menu'
import { InlineValue } from '@quendal/design-system/inline-value'
import { STATUS_TONES, StatusBadge } from '@quendal/design-system/status-badge'
import { CardSection, FieldGrid, StructuredSectionCard } from '@quendal/design-system/structured-section-card'
import { TileCard, TileCardGrid } from '@quendal/design-system/tile-card'
import { EllipsisGlyph, LayoutGridGlyph, MapGlyph, StarGlyph, TableGlyph, UsersGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Cards to press, and small displays'

/**
 * The entries differ on purpose in what a press can do: two have a path, one has a click handler
 * and one has neither. The last also lacks a description and has a title cut to at most 60
 * characters. Titles must stay distinct, because the widgets below use them as React keys.
 */
const AREAS = [
  { title: 'People', description: 'Who works here', icon: <UsersGlyph />, color: 'indigo', path: '#people' },
  { title: 'Places', description: 'Where', icon: <MapGlyph />, color: 'green', onClick() {} },
  { title: 'Tables', description: 'All records', icon: <TableGlyph />, color: 'pink' },
  { title: LONG_NAME.slice(0, 60), icon: <StarGlyph />, color: 'yellow', path: '#long' },
]
/**
 * Six copies of the same line, each ending in a line break, so the text is long enough to be worth
 * folding and its last character is a break too.
 */
const LONG_TEXT = 'The order was agreed by phone. It leaves on Monday, and the rest follows.\n'.repeat(6)

/**
 * Keeps one list of open texts for both the group controls and the single texts, so either side
 * sees what the other did. Opening text 1 while 0 is open turns [0] into [0, 1]; closing 0 then
 * filters it out and leaves [1].
 */
function Texts() {
  // Holds the numbers of the open texts, in the order they were opened. A number may stand here
  // once at most, since the group controls compare the length of this list with the number of
  // texts.
  const [open, setOpen] = useState<readonly number[]>([])
  const texts = [0, 1]
  // With one of the two texts open, allExpanded is 1 === 2, so false, while anyExpanded is true.
  // With none open both are false. Only text 1 gets showLabel, so the two variants stand next to
  // each other.
  return (
    <div className="grid w-full gap-3">
      <CollapsibleTextGroupControls
        onExpandAll={() => setOpen(texts)}
        onCollapseAll={() => setOpen([])}
        allExpanded={open.length === texts.length}
        anyExpanded={open.length > 0}
      />
      {texts.map((text) => (
        <CollapsibleText
          key={text}
          showLabel={text === 1}
          expanded={open.includes(text)}
          onExpandedChange={(expanded) => setOpen(expanded ? [...open, text] : open.filter((other) => other !== text))}
        >
          {LONG_TEXT}
        </CollapsibleText>
      ))}
    </div>
  )
}

export default function CardsToPress() {
  // Belongs to the tick box on the Orders tile alone. The setter is handed over directly as
  // onCheckedChange, so the tile reports the new value and gets it back on the next render.
  const [checked, setChecked] = useState(true)
  // Must be the value of one of the menu options below, which are board and table.
  const [view, setView] = useState('board')
  // The status badges take StarGlyph as a component, whereas the cards and tiles take ready-made
  // icon elements. In the second entry row detail is the number 0, which is falsy but still a
  // value to show, unlike an absent detail.
  return (
    <>
      <Example title="In the tint of a colour" className="grid gap-4">
        <HueGrid items={AREAS} columns={4} showAddButton />
        <HueGrid items={AREAS} compact />
        <HueList items={AREAS} />
        <div className="grid grid-cols-2 gap-3 sm:grid-cols-4">
          {AREAS.map((area) => (
            <IosWidget key={area.title} {...area} badge="3" />
          ))}
          <HueCard title="Small" size="xs" />
        </div>
      </Example>
      <Example title="Tall tiles" className="grid gap-4">
        <TileCardGrid
          cards={[
            {
              icon: <TableGlyph />,
              title: 'Orders',
              description: 'With a tick box and a menu beside the link',
              href: '#orders',
              select: { checked, onCheckedChange: setChecked, label: 'Choose Orders' },
              menu: <Button variant="quiet" icon={<EllipsisGlyph />} aria-label="More for Orders" />,
            },
          ]}
        />
        <TileCard title={LONG_NAME} onClick={() => {}} />
      </Example>
      <Example title="Long texts">
        <Texts />
      </Example>
      <Example title="Small displays" className="grid gap-3">
        <div className="flex flex-wrap gap-2">
          {STATUS_TONES.map((tone) => (
            <StatusBadge key={tone} label={tone} tone={tone} icon={StarGlyph} />
          ))}
          <StatusBadge label="Small" size="sm" title="With more to say" />
        </div>
        <div className="rounded-xl border">
          <EntryRow
            title="Invoice 204"
            status="Late"
            statusTone="warning"
            detail="For the second half of May"
            meta="2 days"
            action={<Button>Remind</Button>}
          />
          <EntryRow title={LONG_NAME.slice(0, 90)} detail={0} />
        </div>
        <StructuredSectionCard
          title="Delivery"
          description="What was agreed"
          headerActions={<Button>Edit</Button>}
          footerLeft="Draft"
          footerRight={<InlineValue value={{ city: 'Newtown', days: [1, 2] }} label="Record" />}
        >
          <CardSection title="Where">
            <FieldGrid>
              <span>Newtown</span>
              <span>By ship</span>
            </FieldGrid>
          </CardSection>
          <CardSection title="When">Monday</CardSection>
        </StructuredSectionCard>
        <div>
          <IconDropdownMenu
            options={[
              { value: 'board', label: 'Board', icon: <LayoutGridGlyph /> },
              { value: 'table', label: 'Table', icon: <TableGlyph /> },
            ]}
            value={view}
            onValueChange={setView}
          />
        </div>
      </Example>
    </>
  )
}
