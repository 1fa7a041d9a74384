import type { ComponentType } from 'react'
import { AccountProfile, SignIn } from './account-links'
import { AccountMenu } from './account-menu'
import { KpiBoard, MyDay, RequestAccess, StatusLookup, YourPortal } from './island'
import { Icon, Image, Link, PlatformMark } from './leaves'
import { PhoneMenu } from './phone-menu'

// Page files give properties of any kind, and each part reads its own with care.
// biome-ignore lint/suspicious/noExplicitAny: A table of components with different properties has no narrower type.
export type SiteParts = Readonly<Record<string, ComponentType<any>>>

const SITE_ISLANDS: SiteParts = {
  AccountMenu,
  PhoneMenu,
  SignIn,
  StatusLookup,
  RequestAccess,
  AccountProfile,
  KpiBoard,
  YourPortal,
  MyDay,
}

export const SITE_PARTS: SiteParts = { Link, Image, Icon, PlatformMark, ...SITE_ISLANDS }
