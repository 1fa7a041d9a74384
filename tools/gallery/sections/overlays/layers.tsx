/*
 * Lets overlays be opened from inside one another, to try which one lies on top and which one gets
 * the keys. A row of buttons opens each kind, and most kinds hold a text field and the same row
 * again, so the nesting can go as deep as you like. Titles record the path taken. A second example
 * moves one text area between the page and a full-screen dialog without losing its state.
 */
import {
  AlertDialog,
  AlertDialogAction,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogTitle,
  AlertDialogTrigger,
} from '@quendal/design-system/alert-dialog'
import { Button } from '@quendal/design-system/control-button'
import { Textarea } from '@quendal/design-system/control-textarea'
import {
  Dialog,
  DialogContent,
  DialogDescription,
  DialogHeader,
  DialogTitle,
  DialogTrigger,
} from '@quendal/design-system/dialog'
import { Drawer, DrawerContent, DrawerHeader, DrawerTitle, DrawerTrigger } from '@quendal/design-system/drawer'
import { Input } from '@quendal/design-system/fields'
import { KeptPortal } from '@quendal/design-system/kept-portal'
import { Peek, PeekHoverCard, PeekWindow } from '@quendal/design-system/peek'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { toast } from '@quendal/kit/notify'
import { type ReactNode, useState } from 'react'
import { Example } from '../../example'
import { AccessSelect, MoreMenu, numbersTo } from '../../overlay-samples'

export const title = 'Over each other'

/**
 * The part of the record that stays the same; each card adds its own stepper to a copy.
 */
const RECORD = { id: '1', kind: 'Contact', title: 'Mara Lindqvist', copyData: false } as const

/**
 * Stays up for 60,000 ms, a full minute, which leaves time to open other overlays while it shows.
 * Undo raises a second toast and changes nothing else.
 */
const tell = () =>
  toast.message('Project archived', {
    duration: 60_000,
    action: { label: 'Undo', onClick: () => toast.success('Project restored') },
  })

/**
 * Each use keeps its own position, so stepping in the window does not move the hover card.
 */
function Card() {
  const [index, setIndex] = useState(0)
  // The index counts from 0 and onStep receives a difference, not a position: a step of 1 from
  // index 0 leads to index 1, and a step of -1 leads back.
  const stepper = { index, count: 9, onStep: (by: number) => setIndex(index + by) }
  return <Peek record={{ ...RECORD, stepper }} />
}

/**
 * Keeps the open state itself, because the window is opened by a separate button and not by a
 * trigger within it.
 */
function CardWindow() {
  const [open, setOpen] = useState(false)
  return (
    <>
      <Button onClick={() => setOpen(true)}>Card</Button>
      <PeekWindow open={open} onClose={() => setOpen(false)}>
        <Card />
      </PeekWindow>
    </>
  )
}

/** Opens each kind of overlay, also from inside another one. */
function Openers({ inside = '' }: { inside?: string }): ReactNode {
  // Builds the path for titles and labels, while the buttons keep the short kind. At the top,
  // Window stays “Window”. A drawer opened in it becomes “Drawer from window”, and a popover in
  // that one “Popover from drawer from window”.
  const name = (kind: string) => (inside ? `${kind} from ${inside.toLowerCase()}` : kind)
  // The recursion ends because this only creates an element for the next row of buttons, and React
  // renders it when the overlay shows its content. An overlay that rendered its content while
  // closed would make it endless.
  const content = (kind: string) => (
    <>
      <Input aria-label={`Note in ${name(kind).toLowerCase()}`} />
      <Openers inside={name(kind)} />
    </>
  )
  return (
    <div className="flex flex-wrap items-center gap-2">
      {['Window', 'Second window'].map((kind) => (
        <Dialog key={kind}>
          <DialogTrigger asChild>
            <Button>{kind}</Button>
          </DialogTrigger>
          <DialogContent size="xs">
            <DialogHeader>
              <DialogTitle>{name(kind)}</DialogTitle>
              <DialogDescription>
                It lies beside your work, and comes to the front when it is pressed.
              </DialogDescription>
            </DialogHeader>
            {content(kind)}
          </DialogContent>
        </Dialog>
      ))}
      <AlertDialog>
        <AlertDialogTrigger asChild>
          <Button>Question</Button>
        </AlertDialogTrigger>
        <AlertDialogContent size="xs">
          <AlertDialogHeader>
            <AlertDialogTitle>{name('Question')}</AlertDialogTitle>
          </AlertDialogHeader>
          {content('Question')}
          <AlertDialogFooter>
            <AlertDialogCancel>Stay</AlertDialogCancel>
            <AlertDialogAction>Leave</AlertDialogAction>
          </AlertDialogFooter>
        </AlertDialogContent>
      </AlertDialog>
      <Drawer>
        <DrawerTrigger asChild>
          <Button>Drawer</Button>
        </DrawerTrigger>
        <DrawerContent>
          <DrawerHeader>
            <DrawerTitle>{name('Drawer')}</DrawerTitle>
          </DrawerHeader>
          <div className="grid gap-2 p-4">{content('Drawer')}</div>
        </DrawerContent>
      </Drawer>
      <Popover>
        <PopoverTrigger asChild>
          <Button>Popover</Button>
        </PopoverTrigger>
        <PopoverContent aria-label={name('Popover')}>{content('Popover')}</PopoverContent>
      </Popover>
      <CardWindow />
      <PeekHoverCard trigger={<Button>Hover card</Button>}>
        <Card />
      </PeekHoverCard>
      <MoreMenu />
      <div className="w-40">
        <AccessSelect aria-label="Access" />
      </div>
      <Button onClick={tell}>Notice</Button>
    </div>
  )
}

/**
 * The text area is written once, in the portal, and only the container changes between the page
 * and the dialog. It is uncontrolled, so the typed text lives in the DOM node: rendering a second
 * text area in the dialog would start again from the default text. The button travels along and
 * therefore works in both places.
 */
function KeptPart() {
  // Both containers are state and not plain refs, because the portal needs a new render once the
  // node exists. On the first render place is null; React then calls setPlace with the div, and
  // the next render can use it. In the same way screen stays null until the dialog's content is
  // mounted, and turns null again when it goes.
  const [place, setPlace] = useState<Element | null>(null)
  const [screen, setScreen] = useState<Element | null>(null)
  // Also set by the dialog, so closing it by its own means brings the text area back to the page.
  const [full, setFull] = useState(false)
  return (
    <>
      <div ref={setPlace} />
      <Dialog modal open={full} onOpenChange={setFull}>
        <DialogContent size="full" height="tall">
          <DialogHeader>
            <DialogTitle>Minutes</DialogTitle>
          </DialogHeader>
          <div ref={setScreen} />
        </DialogContent>
      </Dialog>
      <KeptPortal container={full ? screen : place}>
        <div className="grid gap-2">
          <Textarea aria-label="Minutes" defaultValue={numbersTo(30).join('. Decided.\n')} className="h-32" />
          <Button onClick={() => setFull(!full)}>{full ? 'Back to the page' : 'Full screen'}</Button>
        </div>
      </KeptPortal>
    </>
  )
}

export default function Layers() {
  return (
    <>
      <Example
        title="Open them in any order, also from inside each other"
        note="Each press and each key reaches what lies on top."
        className="block"
      >
        <Openers />
      </Example>
      <Example
        title="Full screen and back"
        note="What was typed, the keyboard and the scroll position come along."
        className="block max-w-md"
      >
        <KeptPart />
      </Example>
    </>
  )
}
