import { IconResolver, NO_ICON, registerStaticIcons } from '@quendal/icons/by-name'
import {
  AppWindowGlyph,
  ArrowRightGlyph,
  BookOpenGlyph,
  BookTextGlyph,
  CalculatorGlyph,
  CalendarDaysGlyph,
  ChevronRightGlyph,
  ClipboardCheckGlyph,
  ClipboardListGlyph,
  ClockGlyph,
  ExternalLinkGlyph,
  FileTextGlyph,
  GlobeGlyph,
  type GlyphProps,
  InboxGlyph,
  LayoutDashboardGlyph,
  LifeBuoyGlyph,
  Link2Glyph,
  ListChecksGlyph,
  MailGlyph,
  MapPinGlyph,
  MessageSquareGlyph,
  PanelsTopLeftGlyph,
  PhoneGlyph,
  ReceiptGlyph,
  UserGlyph,
  UsersGlyph,
} from '@quendal/icons/glyphs'
import type { ComponentType } from 'react'

/** What the platform's standard pages show. Without these, each home page would load the whole icon set. */
registerStaticIcons({
  AppWindow: AppWindowGlyph,
  ArrowRight: ArrowRightGlyph,
  BookOpen: BookOpenGlyph,
  BookText: BookTextGlyph,
  Calculator: CalculatorGlyph,
  CalendarDays: CalendarDaysGlyph,
  ChevronRight: ChevronRightGlyph,
  ClipboardCheck: ClipboardCheckGlyph,
  ClipboardList: ClipboardListGlyph,
  Clock: ClockGlyph,
  ExternalLink: ExternalLinkGlyph,
  FileText: FileTextGlyph,
  Globe: GlobeGlyph,
  Inbox: InboxGlyph,
  LayoutDashboard: LayoutDashboardGlyph,
  LifeBuoy: LifeBuoyGlyph,
  Link2: Link2Glyph,
  ListChecks: ListChecksGlyph,
  Mail: MailGlyph,
  MapPin: MapPinGlyph,
  MessageSquare: MessageSquareGlyph,
  PanelsTopLeft: PanelsTopLeftGlyph,
  Phone: PhoneGlyph,
  Receipt: ReceiptGlyph,
  User: UserGlyph,
  Users: UsersGlyph,
})

const ICON_NAME = /^[a-z0-9]+(?:-[a-z0-9]+)*$/

export type SiteIcon = ComponentType<Pick<GlyphProps, 'className' | 'size' | 'style'>>

const icons = new Map<string, SiteIcon>()

/** The icon of a name such as `arrow-right`; always the same component, so that a redraw keeps it. */
export function siteIcon(name: string): SiteIcon | undefined {
  if (!ICON_NAME.test(name)) return undefined
  const Icon: SiteIcon =
    icons.get(name) ??
    (({ className = '', ...props }) => (
      <IconResolver iconName={name} fallbackIcon={NO_ICON} className={className} {...props} />
    ))
  icons.set(name, Icon)
  return Icon
}
