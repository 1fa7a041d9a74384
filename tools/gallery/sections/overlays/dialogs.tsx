/*
 * Shows dialogs, sheets and an alert dialog in their forms, sizes and paddings. Two wrappers pair
 * a button with a ready-made project window or sheet, so that an example states only what differs.
 * Within them, the label goes to the button, the modal flag to the root and the other props to the
 * content. No state is kept here: the triggers and close buttons work through the component around
 * them. The page test presses these buttons by their labels.
 */
import {
  AlertDialog,
  AlertDialogAction,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogTitle,
  AlertDialogTrigger,
} from '@quendal/design-system/alert-dialog'
import { Button } from '@quendal/design-system/control-button'
import {
  Dialog,
  DialogClose,
  DialogContent,
  type DialogContentProps,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  DialogTrigger,
  LookScope,
} from '@quendal/design-system/dialog'
import { DIALOG_PADDINGS, DIALOG_SIZES } from '@quendal/design-system/dialog/sizes'
import {
  Sheet,
  SheetClose,
  SheetContent,
  type SheetContentProps,
  SheetDescription,
  SheetFooter,
  SheetHeader,
  SheetTitle,
  SheetTrigger,
} from '@quendal/design-system/sheet'
import { Example } from '../../example'
import { MoreMenu, numbersTo, ProjectForm, SIDES } from '../../overlay-samples'
import { useSwitches } from '../../switches'

export const title = 'Dialogs and sheets'

/**
 * What both wrappers need besides the props of the content: these two are taken out before the
 * rest is spread, so they never reach the content element.
 */
interface Opener {
  label: string
  /**
   * Left undefined, it leaves the choice to the component's own default, which is why one sheet
   * passes false explicitly.
   */
  modal?: boolean
}

/**
 * The form is only the default body. The long example passes paragraphs instead, and they scroll
 * between the same header and footer.
 */
function ProjectDialog({ label, modal, children = <ProjectForm />, ...props }: Opener & DialogContentProps) {
  // When the content has no padding of its own, the parts must bring it. With padding "none",
  // inset becomes "md", header and footer get a dividing line and the body gets p-4. With another
  // padding, or none given, inset is undefined, the lines are off and the body has no class, so
  // space is not added twice. The padding prop itself still reaches DialogContent through the
  // spread.
  const inset = props.padding === 'none' ? 'md' : undefined
  return (
    <Dialog modal={modal}>
      <DialogTrigger asChild>
        <Button>{label}</Button>
      </DialogTrigger>
      <DialogContent {...props}>
        <DialogHeader inset={inset} divided={Boolean(inset)}>
          <DialogTitle>Edit project</DialogTitle>
          <DialogDescription>Everyone with access sees the changes at once.</DialogDescription>
        </DialogHeader>
        <div className={inset && 'p-4'}>{children}</div>
        <DialogFooter inset={inset} divided={Boolean(inset)}>
          <MoreMenu />
          <DialogClose asChild>
            <Button variant="primary">Save</Button>
          </DialogClose>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  )
}

/**
 * The sheet version of the project dialog. It has no inset handling, and its body is fixed to the
 * form, since children passed by a caller would be overridden by the ones written here.
 */
function ProjectSheet({ label, modal, ...props }: Opener & SheetContentProps) {
  return (
    <Sheet modal={modal}>
      <SheetTrigger asChild>
        <Button>{label}</Button>
      </SheetTrigger>
      <SheetContent {...props}>
        <SheetHeader>
          <SheetTitle>Project details</SheetTitle>
          <SheetDescription>Created by Mara in March.</SheetDescription>
        </SheetHeader>
        <ProjectForm />
        <SheetFooter>
          <SheetClose asChild>
            <Button variant="primary">Done</Button>
          </SheetClose>
        </SheetFooter>
      </SheetContent>
    </Sheet>
  )
}

/**
 * The size and padding examples loop over the keys of the design system's own tables, so an entry
 * added there shows up here without an edit. The same word may occur in both tables, because React
 * compares keys only within one list. The sheets add "center" to the shared sides, and their width
 * examples are a handwritten choice.
 */
export default function Dialogs() {
  // Lengthens only the dialog labelled Long, from 40 to 500 paragraphs.
  const { many } = useSwitches()
  return (
    <>
      <Example
        title="Forms"
        note="A window is dragged by its header and stays open beside your work. On a phone each is a sheet."
      >
        <ProjectDialog label="Window" />
        <ProjectDialog label="Second window" size="xs" />
        <ProjectDialog label="Modal" modal />
        <ProjectDialog label="Tall, with a dim scrim" modal height="tall" scrim="dim" textured />
        <ProjectDialog label="Long" modal>
          {numbersTo(many ? 500 : 40).map((number) => (
            <p key={number} className="py-1">
              Change {number}
            </p>
          ))}
        </ProjectDialog>
        <LookScope look="desktop">
          <ProjectDialog label="Desktop look" />
        </LookScope>
        <AlertDialog>
          <AlertDialogTrigger asChild>
            <Button>Question</Button>
          </AlertDialogTrigger>
          <AlertDialogContent size="sm">
            <AlertDialogHeader>
              <AlertDialogTitle>Leave without saving?</AlertDialogTitle>
              <AlertDialogDescription>The changes to Spring campaign will be lost.</AlertDialogDescription>
            </AlertDialogHeader>
            <AlertDialogFooter>
              <AlertDialogCancel>Stay</AlertDialogCancel>
              <AlertDialogAction>Leave</AlertDialogAction>
            </AlertDialogFooter>
          </AlertDialogContent>
        </AlertDialog>
      </Example>
      <Example title="Sizes and paddings">
        {Object.keys(DIALOG_SIZES).map((size) => (
          <ProjectDialog key={size} label={`Size ${size}`} size={size} modal />
        ))}
        {Object.keys(DIALOG_PADDINGS).map((padding) => (
          <ProjectDialog key={padding} label={`Padding ${padding}`} padding={padding} modal />
        ))}
      </Example>
      <Example title="Sheets">
        {[...SIDES, 'center'].map((side) => (
          <ProjectSheet key={side} label={`Sheet ${side}`} side={side} />
        ))}
        {['md', 'lg', 'xl', '3xl'].map((width) => (
          <ProjectSheet key={width} label={`Width ${width}`} width={width} />
        ))}
        <ProjectSheet label="Not modal" modal={false} />
      </Example>
    </>
  )
}
