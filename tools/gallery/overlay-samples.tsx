// What the sections of dialogs, drawers, menus and popovers put inside their overlays.
import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { Input, Label } from '@quendal/design-system/fields'
import {
  Select,
  SelectContent,
  SelectGroup,
  SelectItem,
  SelectLabel,
  SelectSeparator,
  SelectTrigger,
  type SelectTriggerLook,
  SelectValue,
} from '@quendal/design-system/select'
import { useId } from 'react'

export const SIDES = ['top', 'right', 'bottom', 'left'] as const

export const numbersTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1)

export function AccessSelect(props: SelectTriggerLook & { id?: string; 'aria-label'?: string }) {
  return (
    <Select defaultValue="team">
      <SelectTrigger {...props}>
        <SelectValue placeholder="Who can open it" />
      </SelectTrigger>
      <SelectContent>
        <SelectGroup>
          <SelectLabel>Northwind</SelectLabel>
          <SelectItem value="all" meta="48" description="Everyone who can sign in">
            Everyone
          </SelectItem>
          <SelectItem value="team" meta="6" indent={2}>
            My team
          </SelectItem>
          <SelectItem value="guests" indent={2} disabled>
            Guests
          </SelectItem>
        </SelectGroup>
        <SelectSeparator />
        <SelectItem value="me" meta="ada.lovelace@northwind.example">
          Only me
        </SelectItem>
      </SelectContent>
    </Select>
  )
}

export function ProjectForm() {
  const id = useId()
  return (
    <div className="grid grid-cols-[minmax(0,1fr)] gap-4">
      <div className="grid grid-cols-[minmax(0,1fr)] gap-1.5">
        <Label htmlFor={`${id}-name`}>Name</Label>
        <Input id={`${id}-name`} defaultValue="Spring campaign" />
      </div>
      <div className="grid grid-cols-[minmax(0,1fr)] gap-1.5">
        <Label htmlFor={`${id}-access`}>Who can open it</Label>
        <AccessSelect id={`${id}-access`} />
      </div>
    </div>
  )
}

export function MoreMenu() {
  return (
    <DropdownMenu>
      <DropdownMenuTrigger asChild>
        <Button>More</Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent align="start">
        {['Duplicate', 'Move to another folder', 'Save as a template', 'Export'].map((label) => (
          <DropdownMenuItem key={label}>{label}</DropdownMenuItem>
        ))}
        <DropdownMenuSeparator />
        <DropdownMenuItem tone="destructive">Delete</DropdownMenuItem>
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
