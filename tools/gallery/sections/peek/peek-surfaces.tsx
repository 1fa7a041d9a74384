/*
 * Shows the same contact card on several surfaces: hover card, popover, window and sheet. Below
 * them is a list whose names open a hover card each. Only the window needs state here, because its
 * button is separate from it; the other surfaces receive their trigger and are not controlled by
 * this code. The many switch lengthens the list.
 */
import { Button } from '@quendal/design-system/control-button'
import { HoverCard, HoverCardContent, HoverCardTrigger } from '@quendal/design-system/hover-card'
import { Peek, PeekHoverCard, PeekPopover, PeekWindow } from '@quendal/design-system/peek'
import { PencilGlyph } from '@quendal/icons/glyphs'
import { TapTargetButtonTransparent, TapTargetCopyButton, TapTargetMoreButton } from '@quendal/tap-target'
import { useState } from 'react'
import { Example } from '../../example'
import { SampleHost, tell, useContact } from '../../samples/peek-records'
import { useSwitches } from '../../switches'

export const title = 'Peek surfaces'

const NAMES = ['Mara Lindqvist', 'Jonas Weber', 'Aiko Tanaka', 'Lucía Romero', 'Samir Haddad']

/**
 * Calls the hook in a component of its own, so each surface can simply take a Contact as its
 * child. A hook could not be called inside the loop over the names, but a component can be
 * rendered there. Without a name, the hook is called with undefined.
 */
function Contact({ name }: { name?: string }) {
  return <Peek record={useContact(name)} />
}

function Row({ name }: { name: string }) {
  // The link may shrink below the width of its text, through min-w-0 and shrink, so that a long
  // name leaves room for the buttons in the row.
  const trigger = (
    <Button variant="link" className="min-w-0 shrink">
      {name}
    </Button>
  )
  // Only the name opens the card. The three buttons stand outside the trigger, and the first two
  // carry the name in their accessible label, so that rows can be told apart by ear.
  return (
    <li className="flex flex-wrap items-center justify-between ps-2 pe-1">
      <PeekHoverCard trigger={trigger}>
        <Contact name={name} />
      </PeekHoverCard>
      <div className="flex">
        <TapTargetButtonTransparent
          ariaLabel={`Edit ${name}`}
          icon={<PencilGlyph />}
          tone="muted"
          onClick={tell('Edit')}
        />
        <TapTargetCopyButton
          variant="transparent"
          ariaLabel={`Copy ${name}`}
          value={name}
          className="text-muted-foreground"
        />
        <TapTargetMoreButton variant="transparent" tone="muted" onClick={tell('More')} />
      </div>
    </li>
  )
}

export default function PeekSurfaces() {
  const { many } = useSwitches()
  const [windowOpen, setWindowOpen] = useState(false)
  // The five names repeat through the remainder, and the added number keeps them distinct, which
  // matters because the name is the React key. Index 0 gives "Mara Lindqvist 1", index 5 "Mara
  // Lindqvist 6" and index 499 "Samir Haddad 500".
  const names = many ? Array.from({ length: 500 }, (_, index) => `${NAMES[index % NAMES.length]} ${index + 1}`) : NAMES
  // The labels of the buttons in the first example are also what the page test uses to open the
  // surfaces, so a changed label has to be changed there too.
  return (
    <SampleHost>
      <Example title="One record, four surfaces" note="Below 768 px each of them is the sheet.">
        <PeekHoverCard trigger={<Button>Hover card</Button>}>
          <Contact />
        </PeekHoverCard>
        <PeekPopover trigger={<Button>Popover</Button>}>
          <Contact />
        </PeekPopover>
        <Button onClick={() => setWindowOpen(true)}>Window</Button>
        <PeekWindow open={windowOpen} onClose={() => setWindowOpen(false)}>
          <Contact />
        </PeekWindow>
        <PeekPopover presentation="sheet" trigger={<Button>Sheet</Button>}>
          <Contact />
        </PeekPopover>
        <HoverCard>
          <HoverCardTrigger asChild>
            <Button variant="link">Plain hover card</Button>
          </HoverCardTrigger>
          <HoverCardContent>Any content, on the surface of a popover.</HoverCardContent>
        </HoverCard>
      </Example>
      <Example title="Rows" note="Rest on a name, or reach it with Tab: Tab leads on into the card, and Escape back.">
        <ul className="w-full max-w-md divide-y rounded-group border">
          {names.map((name) => (
            <Row key={name} name={name} />
          ))}
        </ul>
      </Example>
    </SampleHost>
  )
}
