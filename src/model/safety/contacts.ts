import { settings } from '@/configs/settings'
import type { MarshalContact } from './types'

/** The address that calls, writes to or mails a marshal; null where there is nothing to go by. */
export function contactChannelUrl(channel: string, value = ''): string | null {
  const text = value.trim()
  if (!text) return null
  if (channel === 'phone') return `tel:${text.replace(/[^\d+*#]/g, '')}`
  if (channel === 'whatsapp') {
    const digits = text.replace(/\D/g, '')
    return digits && settings.VL_WHATSAPP_CHAT ? settings.VL_WHATSAPP_CHAT + digits : null
  }
  // A "?" would add a subject, a text or further recipients to the mail.
  return `mailto:${encodeURIComponent(text).replaceAll('%40', '@')}`
}

/** "Phone 123 · Email a@b.example". */
export function contactInfoText({ phone, whatsapp, email }: MarshalContact = {}): string {
  return Object.entries({ Phone: phone, WhatsApp: whatsapp, Email: email })
    .map(([label, value]) => [label, value?.trim()])
    .filter(([, value]) => value)
    .map((parts) => parts.join(' '))
    .join(' · ')
}
