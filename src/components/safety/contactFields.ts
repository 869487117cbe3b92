import { phrase } from '@/configs/i18n'
import { platform } from '@/api/platformAPI'
import { contactChannelUrl } from '@/model/safety/contacts'
import type { MarshalContact } from '@/model/safety/types'

export interface ContactField {
  key: keyof MarshalContact
  label: string
  type: 'text' | 'tel' | 'email'
  maxlength: number
}

/** What is known of a marshal, as it is asked for. */
export const CONTACT_FIELDS: readonly ContactField[] = [
  { key: 'name', label: phrase('Name##person'), type: 'text', maxlength: 80 },
  { key: 'callSign', label: phrase('Call sign'), type: 'text', maxlength: 30 },
  { key: 'phone', label: phrase('Phone'), type: 'tel', maxlength: 40 },
  { key: 'whatsapp', label: phrase('WhatsApp'), type: 'tel', maxlength: 40 },
  { key: 'email', label: phrase('Email'), type: 'email', maxlength: 120 },
]

/** The contact with another value; an empty one is taken out. */
export function withContactValue(
  contact: MarshalContact = {},
  key: keyof MarshalContact,
  value: string,
): MarshalContact {
  const { [key]: _, ...rest } = contact
  return value.trim() ? { ...rest, [key]: value.trim() } : rest
}

/** Calls, writes to or mails a marshal with the system's own program. */
export async function openChannel(channel: string, value: string): Promise<void> {
  const address = contactChannelUrl(channel, value)
  if (!address) return
  await platform.window
    .openExternal(address)
    .catch((error: unknown) => console.warn('[safety] could not open', channel, error))
}
