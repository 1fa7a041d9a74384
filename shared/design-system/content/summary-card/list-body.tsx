/*
 * Draws a summary card's list as labelled values in a description list, and its placeholders while
 * the values load. Items come first, up to the limit, followed by one row of chips for what could
 * be added. The filled body and the loading one share their row classes, so both are styled by the
 * same rules.
 */
import { isGiven } from '@quendal/design-system/children'
import { Chip } from '@quendal/design-system/chip'
import { drawable } from '@quendal/design-system/configuration/value-summary'
import { HostLink } from '@quendal/design-system/links'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { MissingTag } from '@quendal/design-system/property-row'
import { Tooltip, TooltipContent, TooltipTrigger } from '@quendal/design-system/tooltip'
import { CircleQuestionMarkGlyph } from '@quendal/icons/glyphs'
import { missingOf, type SummaryList } from './body'
import { Mark } from './mark'

type Item = SummaryList['items'][number]

/**
 * A real button, so that the hint can be reached by keyboard as well as by pointer;
 * `type="button"` keeps it from submitting a form around the card. The text is both its name and
 * the tooltip.
 */
function Help({ text }: { text: string }) {
  return (
    <Tooltip>
      <TooltipTrigger asChild>
        <button type="button" aria-label={text} className="focus-ring tap-floor shrink-0 cursor-help rounded-full">
          <CircleQuestionMarkGlyph className="size-3" />
        </button>
      </TooltipTrigger>
      <TooltipContent>{text}</TooltipContent>
    </Tooltip>
  )
}

/**
 * A value that is not given shows the missing tag, and its mark is left out as well. The value's
 * box carries `data-summary-card-cut`, by which the check for cut text finds it and copies its
 * text into the title; the menu stands outside that box, so its words don't end up there.
 */
function Row({ item: { label, help, menu, value, mark } }: { item: Item }) {
  return (
    <div className="orvek-summary-list-row" data-summary-card-list-row="" data-orvek-property-row="summary-card">
      <dt data-summary-card-list-label="" className="min-w-22 max-w-33 text-footnote text-muted-foreground">
        {/* Screen readers hear nothing of a `dt` or `dd` that is a flex box itself. */}
        <div className="flex items-center gap-1">
          <span className="truncate">{label}</span>
          {help && <Help text={help} />}
        </div>
      </dt>
      <dd className="min-w-0">
        <div className="flex items-center gap-2">
          <div data-summary-card-list-value="" data-summary-card-cut="" className="orvek-summary-line flex-1">
            {isGiven(value) ? (
              <>
                <Mark mark={mark} />
                {drawable(value)}
              </>
            ) : (
              <MissingTag />
            )}
          </div>
          {isGiven(menu) && (
            <span data-summary-card-row-menu="" className="shrink-0">
              {menu}
            </span>
          )}
        </div>
      </dd>
    </div>
  )
}

/**
 * The items must already be a list, as `normalizedBody` leaves them. The limit cuts items only:
 * with 7 items, a limit of 5 and 2 missing entries, five rows and both chips are drawn.
 */
export function SummaryListBody({ body, limit }: { body: SummaryList; limit: number }) {
  const missing = missingOf(body)
  return (
    <dl data-summary-card-list="" className="orvek-summary-list">
      {body.items.slice(0, limit).map((item) => (
        <Row key={item.key} item={item} />
      ))}
      {missing.length > 0 && (
        <div className="orvek-summary-list-row" data-summary-card-missing="">
          <dt className="min-w-22 text-footnote text-muted-foreground">Missing</dt>
          <dd className="min-w-0">
            <div className="flex flex-wrap gap-1.5 py-1.5">
              {missing.map(({ key, label, href, onAdd }) => (
                <Chip key={key} asChild variant="add" label={label} data-summary-card-add="">
                  {href ? <HostLink href={href} /> : <button type="button" onClick={() => onAdd?.()} />}
                </Chip>
              ))}
            </div>
          </dd>
        </div>
      )}
    </dl>
  )
}

/**
 * Labels that are known before the values are shown at once. If more rows are asked for than there
 * are items, the further ones have an empty label beside their placeholder. The whole is hidden
 * from screen readers.
 */
export function SummaryListLoading({ body, rows }: { body: SummaryList; rows: number }) {
  return (
    <div aria-hidden data-summary-card-list="" className="orvek-summary-list">
      {Array.from({ length: rows }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: placeholders are all alike.
        <div key={row} className="orvek-summary-list-row" data-testid="summary-card-row-loading">
          <span className="min-w-22 truncate text-footnote text-muted-foreground">{body.items[row]?.label}</span>
          <Skeleton shape="caption" width="2/3" />
        </div>
      ))}
    </div>
  )
}
