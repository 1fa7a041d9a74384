import { ORVEK_ICON_ADDRESS } from '@quendal/icons/welcome-art'
import { brandInAddress, type PageBrand } from '@quendal/kit/brand-in-address'

interface OwnLook extends PageBrand {
  /** What a screen reader says for the icon. */
  readonly iconName: string
}

/** The name and the icon under which this copy greets people. */
export function ownLook(): OwnLook {
  const brand = brandInAddress(location.search)
  if (brand) return { ...brand, iconName: brand.name }
  return { name: 'My Orvek', icon: ORVEK_ICON_ADDRESS, iconName: 'Quendal' }
}
