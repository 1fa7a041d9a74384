import type { ComponentProps } from 'react'
import { PART_NOT_AVAILABLE } from '../stored-page'
import { StandNote } from './stand-note'

export interface IslandProps {
  className?: string
}

interface IslandBoxProps extends ComponentProps<'div'> {
  /** Its own mark is `data-site-<mark>`. */
  mark: string
}

/** Around every part of the site that has a life of its own. The style sheet of a page file stops here. */
export function Island({ mark, ...props }: IslandBoxProps) {
  return <div {...{ 'data-orvek-primitive': 'island', [`data-site-${mark}`]: '' }} {...props} />
}

/** A part that only the company's own page can draw, since it reads the platform. */
const elsewhere = (mark: string) =>
  function PartOfCompanyPage({ className }: IslandProps & Readonly<Record<string, unknown>>) {
    return (
      <Island mark={mark} className={className}>
        <StandNote>{PART_NOT_AVAILABLE}</StandNote>
      </Island>
    )
  }

export const StatusLookup = elsewhere('status-lookup')
export const RequestAccess = elsewhere('request-access')
export const KpiBoard = elsewhere('kpi-board')
export const YourPortal = elsewhere('your-portal')
export const MyDay = elsewhere('my-day')
