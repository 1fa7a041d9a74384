import { schemeOf } from '@quendal/rich-content/address-rules'

const FOLLOWED = ['http', 'https', 'mailto', 'tel']

/** Whether a file may lead there. Other addresses mean nothing outside the application. */
export const isFollowed = (address: string): boolean => FOLLOWED.includes(schemeOf(address.trim()) ?? '')
