/*
 * Draws a select that shows just an icon while closed, in one of two forms. With searchable set,
 * it builds the button and leaves the list and its open state to SearchedIconSelect; otherwise it
 * fills a Select itself. Both forms hand a press on an item to openedInNewTab first.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Select, SelectContent, SelectItem, SelectTrigger } from '@quendal/design-system/select'
import { type IconSelectProps, openedInNewTab } from './items'
import { SearchedIconSelect } from './searched-icon-select'

/**
 * The larger size is for narrow screens, and shrinks from the sm breakpoint up.
 */
const TOUCH_SIZE_CLASS = 'size-10 sm:size-8'

/** A select whose closed form is only an icon. */
export function IconSelect(props: IconSelectProps) {
  const { items, icon, value, onValueChange, disabled, ariaLabel = 'Choose an option', size, className } = props
  if (props.searchable) {
    const trigger = (
      <Button
        variant="quiet"
        icon={icon}
        aria-label={ariaLabel}
        disabled={disabled}
        className={cn(size === 'touch' && TOUCH_SIZE_CLASS, className)}
      />
    )
    // The label has to follow the spread, or an undefined ariaLabel in the props would replace the
    // default.
    return <SearchedIconSelect {...props} ariaLabel={ariaLabel} trigger={trigger} />
  }
  return (
    <Select value={value} onValueChange={onValueChange} disabled={disabled}>
      <SelectTrigger
        hideArrow
        aria-label={ariaLabel}
        className={cn(
          'justify-center border-0 bg-muted p-0 shadow-none [&_svg]:size-4',
          size === 'touch' ? TOUCH_SIZE_CLASS : 'size-7',
          className,
        )}
      >
        {icon}
      </SelectTrigger>
      <SelectContent>
        {items.map((item) => (
          <SelectItem key={item.id} value={item.value} onPointerDown={(event) => openedInNewTab(event, item)}>
            <span className="flex items-center gap-2">
              {item.icon}
              {item.label}
            </span>
          </SelectItem>
        ))}
      </SelectContent>
    </Select>
  )
}
