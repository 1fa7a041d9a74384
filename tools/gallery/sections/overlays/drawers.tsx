/*
 * Shows drawers that slide in from each edge, bottom sheets with a step back in their header, and
 * a stack of three layers. The project drawer leaves opening and closing to its trigger and close
 * button, while the folder sheet controls both through state because its button stands outside the
 * sheet. In the stack, a drawer holds a dialog that holds a menu, which lets closing be tried
 * layer by layer.
 */
import {
  BottomSheet,
  BottomSheetBody,
  BottomSheetHeader,
  BottomSheetHeaderAction,
  type BottomSheetProps,
  BottomSheetRow,
} from '@quendal/design-system/bottom-sheet'
import { Button } from '@quendal/design-system/control-button'
import { Dialog, DialogContent, DialogHeader, DialogTitle, DialogTrigger } from '@quendal/design-system/dialog'
import {
  Drawer,
  DrawerBody,
  DrawerClose,
  DrawerContent,
  DrawerDescription,
  DrawerFooter,
  DrawerHeader,
  DrawerTitle,
  DrawerTrigger,
} from '@quendal/design-system/drawer'
import { type ReactNode, useState } from 'react'
import { Example } from '../../example'
import { MoreMenu, numbersTo, ProjectForm, SIDES } from '../../overlay-samples'
import { useSwitches } from '../../switches'

export const title = 'Drawers'

/**
 * The form fills the body when children is null or undefined, since ?? replaces both; a default
 * parameter would cover only undefined. The inner column has min-h-0 so that it can shrink below
 * the height of its content and leave the footer in view.
 */
function ProjectDrawer(props: { label: string; direction?: string; size?: string; children?: ReactNode }) {
  return (
    <Drawer direction={props.direction}>
      <DrawerTrigger asChild>
        <Button>{props.label}</Button>
      </DrawerTrigger>
      <DrawerContent size={props.size}>
        <div className="mx-auto flex min-h-0 w-full max-w-lg flex-auto flex-col">
          <DrawerHeader>
            <DrawerTitle>Project details</DrawerTitle>
            <DrawerDescription>Drag it back to its edge to close it.</DrawerDescription>
          </DrawerHeader>
          <DrawerBody className="flex-auto px-4 py-1">{props.children ?? <ProjectForm />}</DrawerBody>
          <DrawerFooter>
            <DrawerClose asChild>
              <Button variant="primary">Done</Button>
            </DrawerClose>
          </DrawerFooter>
        </div>
      </DrawerContent>
    </Drawer>
  )
}

/**
 * Picking a row does not close the sheet or change the list. It puts the folder's name in the
 * header and shows the back button. From there, back clears the choice and Done closes the sheet.
 */
function FolderSheet({ label, ...props }: { label: string } & Pick<BottomSheetProps, 'surface' | 'size' | 'fit'>) {
  // Also handed to the sheet as onOpenChange, so that closing it by other means than Done keeps
  // this value in step.
  const [open, setOpen] = useState(false)
  // Undefined means that nothing is chosen, and the header falls back to “Move to”. The choice
  // lives outside the sheet and closing does not clear it: after Folder 3 and Done, the sheet
  // opens again with Folder 3 in its header.
  const [folder, setFolder] = useState<string>()
  const { many } = useSwitches()
  return (
    <>
      <Button onClick={() => setOpen(true)}>{label}</Button>
      <BottomSheet open={open} onOpenChange={setOpen} title="Move to" {...props}>
        <BottomSheetHeader
          title={folder ?? 'Move to'}
          showBack={Boolean(folder)}
          onBack={() => setFolder(undefined)}
          trailing={<BottomSheetHeaderAction onClick={() => setOpen(false)}>Done</BottomSheetHeaderAction>}
        />
        <BottomSheetBody>
          {numbersTo(many ? 500 : 8).map((number) => (
            <BottomSheetRow key={number} divider onClick={() => setFolder(`Folder ${number}`)}>
              Folder {number}
            </BottomSheetRow>
          ))}
        </BottomSheetBody>
      </BottomSheet>
    </>
  )
}

/**
 * The sizes form the outer loop, so all sides come first as adaptive and then as full. Key and
 * label both join side and size, because each side occurs twice: “bottom, adaptive” and “bottom,
 * full” are two drawers, and the page test presses the first by that label.
 */
export default function Drawers() {
  return (
    <>
      <Example
        title="From each edge"
        note="With the phone sheet switch, a bottom drawer opens at rest and can be pulled up."
      >
        {['adaptive', 'full'].flatMap((size) =>
          SIDES.map((side) => (
            <ProjectDrawer key={side + size} label={`${side}, ${size}`} direction={side} size={size} />
          )),
        )}
      </Example>
      <Example title="Bottom sheets">
        <FolderSheet label="Glass" />
        <FolderSheet label="Solid" surface="solid" fit />
        <FolderSheet label="Full" surface="solid" size="full" />
      </Example>
      <Example
        title="Layers"
        note="A menu in a dialog in a drawer takes three Escapes, and each hands the keyboard back."
      >
        <ProjectDrawer label="Three layers" direction="right" size="full">
          <Dialog modal>
            <DialogTrigger asChild>
              <Button>Open a dialog</Button>
            </DialogTrigger>
            <DialogContent size="xs">
              <DialogHeader>
                <DialogTitle>Second layer</DialogTitle>
              </DialogHeader>
              <MoreMenu />
            </DialogContent>
          </Dialog>
        </ProjectDrawer>
      </Example>
    </>
  )
}
