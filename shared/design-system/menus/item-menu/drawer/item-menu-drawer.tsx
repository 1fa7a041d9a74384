import { Button } from '@quendal/design-system/control-button'
import { Drawer, DrawerContent, DrawerDescription, DrawerTitle } from '@quendal/design-system/drawer'
import { focusInPlace, tabbablesIn } from '@quendal/design-system/focus/focus-moves'
import { useMenuScrollSurface } from '@quendal/design-system/menu-parts/scroll-surface'
import { SearchedRows } from '@quendal/design-system/menu-search/searched-rows'
import { ChevronLeftIcon15 } from '@quendal/icons/icons-15'
import { isEditableElement } from '@quendal/kit/editable'
import { outdatePresses } from '@quendal/kit/presses/outdated-presses'
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { keepOpenForBrivel } from '../brivel'
import type { ItemMenuConfig } from '../entries'
import { type DrawerLevel, drawerLevel } from './level'
import { DrawerMenuRows, type DrawerRowActions } from './rows'

export interface ItemMenuDrawerProps extends Pick<DrawerRowActions, 'onCommand' | 'onToggle' | 'onChoose'> {
  open: boolean
  onOpenChange(open: boolean): void
  config: ItemMenuConfig
  onCloseAutoFocus?(event: Event): void
}

interface Place {
  readonly path: readonly string[]
  readonly move?: 'push' | 'pop'
  /** The submenu that Back has just left. */
  readonly left?: string
}

const TOP: Place = { path: [] }
const TITLE_CLASS = 'text-center text-[0.9375rem]/5'

/** The item menu for a finger: large rows, and submenus as further levels of one drawer. */
export function ItemMenuDrawer({ open, onOpenChange, config, onCloseAutoFocus, ...callbacks }: ItemMenuDrawerProps) {
  const [place, setPlace] = useState(TOP)
  const { path } = place
  const level = drawerLevel(config, path)
  const { title, description } = config.header ?? {}

  function setOpen(next: boolean) {
    if (!next) setPlace(TOP)
    onOpenChange(next)
  }
  const actions: DrawerRowActions = {
    ...callbacks,
    close: () => setOpen(false),
    drill: (id) => setPlace({ path: [...path, id], move: 'push' }),
  }
  const back = () => setPlace({ path: path.slice(0, -1), move: 'pop', left: path.at(-1) })
  const backButton = useRef<HTMLButtonElement>(null)

  return (
    <Drawer open={open} onOpenChange={setOpen}>
      <DrawerContent
        closeOnMenuChoice
        className="orvek-item-menu-drawer"
        onCloseAutoFocus={onCloseAutoFocus}
        onInteractOutside={keepOpenForBrivel}
        // React would hand the click on to the row that the trigger stands in.
        onClick={(event) => event.stopPropagation()}
      >
        {path.length > 0 ? (
          <div className="grid h-11 shrink-0 grid-cols-[2.75rem_minmax(0,1fr)_2.75rem] items-center justify-items-center px-1">
            <Button
              ref={backButton}
              variant="quiet"
              placement="drawer-back"
              aria-label="Back"
              icon={<ChevronLeftIcon15 />}
              onClick={back}
            />
            <DrawerTitle className={`${TITLE_CLASS} w-full truncate`}>{level.title ?? 'Options'}</DrawerTitle>
          </div>
        ) : title ? (
          <div className="grid shrink-0 gap-0.5 px-4 pb-2">
            <DrawerTitle className={`${TITLE_CLASS} line-clamp-2`}>{title}</DrawerTitle>
            {description && (
              <DrawerDescription className="line-clamp-2 text-center text-callout">{description}</DrawerDescription>
            )}
          </div>
        ) : (
          <DrawerTitle className="sr-only">Options</DrawerTitle>
        )}
        <LevelBody key={path.join('/')} level={level} place={place} actions={actions} backButton={backButton} />
      </DrawerContent>
    </Drawer>
  )
}

interface LevelBodyProps {
  level: DrawerLevel
  place: Place
  actions: DrawerRowActions
  backButton: RefObject<HTMLElement | null>
}

function LevelBody({ level, place, actions, backButton }: LevelBodyProps) {
  const { move, left } = place
  const body = useRef<HTMLDivElement>(null)
  const drawn = useRef<HTMLDivElement>(null)
  const scroll = useMenuScrollSurface(body)

  // A row pressed twice must not press what its level shows in its place. Each press on Back goes back, while it is there.
  const isBackThere = place.path.length > 0
  useLayoutEffect(() => {
    if (move === 'push' || (move === 'pop' && !isBackThere)) outdatePresses()
  }, [move, isBackThere])

  // The button that was pressed has gone with its level.
  useEffect(() => {
    if (!move || !body.current) return
    // Never a form's button, which a second Enter would press.
    if (move === 'push' && drawn.current) {
      return focusInPlace(tabbablesIn(drawn.current).find(isEditableElement) ?? backButton.current)
    }
    const rows = tabbablesIn(body.current).filter((stop) => stop.matches('button, a'))
    const heir = rows.find((row) => left !== undefined && row.dataset.opensLevel === left) ?? rows[0]
    if (move === 'pop') heir?.focus()
    else focusInPlace(heir)
  }, [move, left, backButton])

  return (
    <div ref={scroll.ref} data-item-menu-drawer-body="" data-move={move} className={scroll.surfaceClassName}>
      {scroll.wrap(
        <>
          {level.renderContent && (
            <div ref={drawn} className="contents">
              {level.renderContent(actions.close)}
            </div>
          )}
          <SearchedRows search={level.search} sections={level.sections} autoFocus={false}>
            {(found) => <DrawerMenuRows sections={found} actions={actions} />}
          </SearchedRows>
        </>,
      )}
    </div>
  )
}
