import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { DotsHorizontalIcon15 } from '@quendal/icons/icons-15'

interface SelectionBarMoreProps {
  /** What is selected, such as "file". */
  noun: string
  overflow: readonly { readonly label: string; readonly disabled?: boolean; press(): unknown }[]
}

/** The actions that found no room in a selection bar. It takes the place of the button that was pressed for it. */
export function SelectionBarMore({ noun, overflow }: SelectionBarMoreProps) {
  return (
    <DropdownMenu defaultOpen>
      <DropdownMenuTrigger asChild>
        <Button variant="outline" icon={<DotsHorizontalIcon15 />} aria-label={`More ${noun} actions`}>
          More
        </Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent align="end">
        {overflow.map(({ label, disabled, press }, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two actions may have one name.
          <DropdownMenuItem key={place} disabled={disabled} onSelect={() => press()}>
            {label}
          </DropdownMenuItem>
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
