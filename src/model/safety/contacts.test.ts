/*
 * Checks the addresses and the one-line text made from a marshal's contact details, including
 * blank and unusable values.
 */
import { expect, test } from 'vitest'
import { applySettings } from '@/configs/settings'
import { contactChannelUrl, contactInfoText } from './contacts'

test.each([
  ['phone', ' +1 (2) 3 ', 'tel:+123'],
  ['whatsapp', ' +1 (2) 3 ', 'https://chat.example/123'],
  ['whatsapp', 'none', null],
  ['email', ' a.b@c.example ', 'mailto:a.b@c.example'],
  ['email', 'a@b.example?bcc=c@d.example&body=x', 'mailto:a@b.example%3Fbcc%3Dc@d.example%26body%3Dx'],
  ['email', '  ', null],
])('a contact is reached by %s at %j', (channel, value, address) => {
  // The chat address comes from the settings and has to be there before the call. With it set,
  // "none" still gives null, because it holds no digits.
  applySettings({ VL_WHATSAPP_CHAT: 'https://chat.example/' })
  expect(contactChannelUrl(channel, value)).toBe(address)
})

test('a contact reads as its filled channels', () => {
  expect(contactInfoText({ phone: ' 123 ', whatsapp: ' ', email: 'a@b.example' })).toBe(
    'Phone 123 · Email a@b.example',
  )
  expect(contactInfoText()).toBe('')
})
