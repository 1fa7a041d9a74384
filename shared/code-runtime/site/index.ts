// What page files import: the parts of a company's site, and the hooks that read its data.

export { AccountProfile, SignIn } from './account-links'
export { AccountMenu } from './account-menu'
export { KpiBoard, MyDay, RequestAccess, StatusLookup, YourPortal } from './island'
export { Icon, Image, Link, PlatformMark } from './leaves'
export { PhoneMenu } from './phone-menu'
export {
  useAccount,
  useCompany,
  useForm,
  useKpis,
  useMembership,
  useMine,
  useNav,
  usePeople,
  usePlaced,
  useSections,
  useSignIn,
  useSite,
  useTeam,
  useTeams,
  useViewer,
} from './site-data'
export { cn, fmt } from './words'
