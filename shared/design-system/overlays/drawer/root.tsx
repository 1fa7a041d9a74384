import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { DialogModalProvider, DialogRootContext } from '@quendal/design-system/dialog/contexts'
import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { markFocusReturning } from '@quendal/design-system/focus/focus-return'
import { useOverlayRoot } from '@quendal/design-system/layers/overlay-root'
import { OPPOSITE, type Side } from '@quendal/design-system/tip-placement/boxes'
import { sharedContext } from '@quendal/kit/shared-context'
import {
  type ComponentProps,
  use,
  useEffect,
  useInsertionEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
// Nobody keeps up this library any more. It is used in this folder alone, for the pull of a finger; the way out is the
// `Dialog` of `radix-ui`, which it stands on, with a drag of our own.
import { Drawer as Primitive } from 'vaul'
import { isSheetHandover, type PhoneSheetGeometry, phoneSheetGeometry } from './phone-sheet'

const FULLY_OPEN = 1

export interface PhoneSheet {
  readonly geometry: PhoneSheetGeometry
  readonly handover: boolean
  readonly openedAt: number
  readonly atRest: boolean
}

export const DrawerContext = sharedContext<{ direction: Side; fit: boolean; phoneSheet?: PhoneSheet }>(
  'quendal.design-system.drawer-context',
  { direction: 'bottom', fit: false },
)

export const useDrawerDirection = (): Side => use(DrawerContext).direction

export type DrawerProps = Omit<ComponentProps<typeof Primitive.Root>, 'direction' | 'modal'> & {
  direction?: WordOf<typeof OPPOSITE>
  /** As high as its content, also where it could be a phone sheet. */
  fit?: boolean
}

export function Drawer({
  direction: givenDirection,
  fit = false,
  shouldScaleBackground = true,
  ...props
}: DrawerProps) {
  const direction = knownWord(OPPOSITE, givenDirection) ?? 'bottom'
  const state = useOverlayRoot(props)
  const { open, setOpen } = state
  const root = useMemo(
    () => (props.dismissible === false ? { open, setOpen: (next: boolean) => next && setOpen(next) } : state),
    [props.dismissible, state, open, setOpen],
  )
  useHandingFocusBack(open)
  const { phoneSheet, snapProps } = usePhoneSheet(open, direction === 'bottom' && !fit && !props.snapPoints)
  const shared = useMemo(() => ({ direction, fit, phoneSheet }), [direction, fit, phoneSheet])

  // The package takes this engine for a phone's browser and would pin the page's body, hence `noBodyStyles`.
  const primitiveProps = { noBodyStyles: true, ...props, ...snapProps } as ComponentProps<typeof Primitive.Root>
  return (
    <DialogRootContext value={root}>
      <DialogModalProvider value={true}>
        <DrawerContext value={shared}>
          <Primitive.Root
            {...primitiveProps}
            {...{ direction, shouldScaleBackground, open }}
            onOpenChange={setOpen}
            modal
          />
        </DrawerContext>
      </DialogModalProvider>
    </DialogRootContext>
  )
}

/** The keyboard goes back as the closing begins, not when the drawer has slid out. */
function useHandingFocusBack(open: boolean): void {
  const opener = useRef<HTMLElement>(undefined)
  // Before the layout effects, in which a field of the drawer may take the keyboard.
  useInsertionEffect(() => {
    if (open) opener.current = focusedElement()
  }, [open])
  // A field that kept the focus would keep a phone's keyboard up.
  useLayoutEffect(() => {
    if (open) opener.current?.blur()
  }, [open])

  useEffect(() => {
    const heir = opener.current
    if (open || !heir) return
    opener.current = undefined
    const frame = requestAnimationFrame(() => {
      const dialogOf = (element: Element | undefined) =>
        element?.closest<HTMLElement>('[role="dialog"], [role="alertdialog"]')
      if (dialogOf(focusedElement())?.dataset.state === 'open' || dialogOf(heir)?.dataset.state === 'closed') return
      markFocusReturning()
      focusInPlace(heir)
    })
    return () => cancelAnimationFrame(frame)
  }, [open])
}

function usePhoneSheet(open: boolean, eligible: boolean) {
  const [opening, setOpening] = useState<Omit<PhoneSheet, 'atRest'> & { snapPoints: [string, number] }>()
  const [activeSnapPoint, setActiveSnapPoint] = useState<string | number | null>(null)

  // It measures, so it is no part of a render. Before the first paint all the same.
  useLayoutEffect(() => {
    if (!open) return
    const geometry = eligible ? phoneSheetGeometry() : undefined
    if (!geometry) return setOpening(undefined)
    const restPoint = `${geometry.rest + window.innerHeight - geometry.full}px`
    setOpening({ geometry, handover: isSheetHandover(), openedAt: Date.now(), snapPoints: [restPoint, FULLY_OPEN] })
    setActiveSnapPoint(restPoint)
  }, [open, eligible])

  const atRest = activeSnapPoint !== FULLY_OPEN
  return {
    phoneSheet: useMemo(() => opening && { ...opening, atRest }, [opening, atRest]),
    snapProps: opening && { snapPoints: opening.snapPoints, activeSnapPoint, setActiveSnapPoint, fadeFromIndex: 0 },
  }
}

export const DrawerTrigger = Primitive.Trigger
export const DrawerClose = Primitive.Close
