/**
 * Tells from an icon's id which speed limit its sign shows, so that waypoint names can carry the
 * figure. The signs are listed by limit, with separate lists for begin and end, and this table is
 * turned round once, when the module loads, into a map that is looked up by id. The naming code
 * asks the map for each icon of a waypoint and passes over ids that it doesn't hold. A new sign
 * therefore needs only its id in the table; its figure and its wording follow from the place where
 * it stands.
 */
export interface SpeedIcon {
  /** The figure on the sign, "5" to "180". */
  value: string
  /**
   * The wording for a sign that stands without a zone, such as "Speed Limit 50" or "End Speed
   * Limit 50". Where a control's label already ends in "speed limit", `withSpeeds` takes `value`
   * instead: "Start Speed Limit" becomes "Start Speed Limit 50", without the words twice.
   */
  label: string
  /**
   * True for ids from an `end` list, false for those from a `begin` list. `value` doesn't tell the
   * two apart, since both signs of a limit share one figure: beside a zone, the begin and the end
   * sign of 50 each add a plain "50".
   */
  isEnd: boolean
}

/** Icon ids of the signs that begin and that end each limit, by the figure on them. */
const LIMIT_SIGNS: Record<string, { begin: string[]; end: string[] }> = {
  5: {
    begin: ['361bc77f-03d8-448b-a038-e212333e92ed', '9e9c556c-60ae-4442-9d0d-a63f9494329e'],
    end: ['5b4590c8-a995-4f9e-8aec-ec81c36536a1', '67e2abef-e3eb-4958-ba9c-47a212dbf908'],
  },
  10: {
    begin: ['fabb3ac4-ce05-466d-b17a-5799d9be80c4', '96670250-6e25-4f44-b126-e9bce656d4d9'],
    end: ['a2abb5dc-b2fd-4b32-80ee-089c8c04cb72', 'f4ff0502-5d10-4777-bb18-805adccde834'],
  },
  15: {
    begin: ['90b3db00-b6bf-4f20-bfd4-2dbabb7ce4ba', '0a0ca40c-daec-4f05-95d5-ce7d180d73c4'],
    end: ['44b9373f-d315-4775-b8a5-0f8bb1246b69', '3b00f9af-f3c5-413b-b9af-0d439839c6d7'],
  },
  20: {
    begin: ['396d67b9-1991-4c79-8e09-ede6e3834ce4', '3ab3575e-eb18-4fc1-9a62-3f4a9136b9b6'],
    end: ['b90811b8-6209-434a-be05-76c83b5e01c7', '4e08640d-2e4f-48c9-a89f-97f32a56629a'],
  },
  25: {
    begin: ['709905f4-dc16-4862-a8cc-269d25b49bf7', '19b07a4a-8672-4609-a26a-b7063689692b'],
    end: ['16bf850c-64dd-46e6-92ba-b12bcfd5758b', 'eb38133d-4e9a-4bde-84cd-96f6937458c1'],
  },
  30: {
    begin: ['33b6a49a-6796-44e3-a173-37437993e0e3', '0db0d9f5-c858-4e8e-8676-acbca6916cc7'],
    end: ['999b9615-f333-4b2f-a1d7-938554077116', 'd66c3b28-b54f-4a67-93cd-28ca148811ff'],
  },
  35: {
    begin: ['bf215096-d6f4-4e67-814c-3704e989ad25', '8b7e2503-b332-43a8-bda6-01352dfb4361'],
    end: ['74b1d2ff-7fdf-44f7-b2fb-3e31200091e5', 'f1e6da52-e356-4ed9-8602-0fa191f557c7'],
  },
  40: {
    begin: ['0e5e32f1-0b62-467b-b3b9-9066de77df6f', 'd1f50177-b367-4d09-89ae-a40149303ef3'],
    end: ['76b38a8b-3094-47d5-b48a-dc216a7e14c2', '01da5aed-95bb-4fdf-b71b-0441d17b174f'],
  },
  45: {
    begin: ['1dc1af9a-6127-45f1-97bb-fd2758352c0a', '9b6a3b2f-74bf-4981-9bf8-1749a5585261'],
    end: ['9697032f-5eb0-4a69-9357-634112bb4d40', '82be1e47-1cdf-4eae-9ea4-d109f1940c41'],
  },
  50: {
    begin: ['53cb2146-c977-41ec-8132-b648cf87fa78', '314fe2bf-a308-4f1e-9b39-0bf90df17d81'],
    end: ['db0f1e9c-d20d-4960-8f95-77344b86ff06', '318fbeda-6fe5-4f79-96f7-0391426e1d55'],
  },
  55: {
    begin: ['6e8dce36-76f4-4e18-83cc-6c0ac6bac00d', 'b4def095-a90b-4e25-9254-9d5a879b8a04'],
    end: ['062a9873-0842-413f-80fa-b01e527ca691', 'c7ccde07-92b5-4fe3-9c52-b5f5dd73b773'],
  },
  60: {
    begin: ['eda0a1dc-f08f-45a4-bf5a-ca994df19231', '1bdf308c-ddd7-4030-a4e6-3538aa7224da'],
    end: ['da9c1ff1-4e4c-49bd-b160-f2ce8281e149', 'aba85dce-5669-4e62-b3fe-fe8b09e4ab8b'],
  },
  65: {
    begin: ['f1f0955e-9898-406f-bc22-57324fb539e7', '7d46fd86-292c-42e3-b2fd-11de188e2e14'],
    end: ['b9514e8b-e033-4c83-8859-ff86f70a653d', '63a55142-a03e-4bbb-b477-41f2013a966f'],
  },
  70: {
    begin: ['c477f231-9416-4780-be47-8313e791d978', '90a210b3-c4b1-49e0-b4b0-560d65ae6741'],
    end: ['74b69c04-ad91-43a3-aa6b-3a8a4f431967', '56e1adf3-0eea-492d-be76-e6aa9edd7a4f'],
  },
  75: {
    begin: ['c2c7aafb-7d11-4877-a9ca-5e012e3a2203', 'be219ae6-6e3d-446f-ba56-f1fb386ca3d0'],
    end: ['c0f37272-dbcf-4086-b3eb-4d870fcffbac', '133ae705-509a-4926-a0db-0beb25abceda'],
  },
  80: {
    begin: ['3e46b793-17e7-4bf7-8c74-941bb24d0250', '2e628a6d-7d9c-41a8-b3ac-959fb0a15855'],
    end: ['1ead862e-c51c-4378-883b-59b396c976d3', '21fb9de9-5fbd-4ab8-a464-e706696f5b92'],
  },
  85: {
    begin: ['708edadd-28b7-4f31-bc9d-955f0a3bc6a2', '97f9a798-4072-4c97-8d7b-99fc68e624b0'],
    end: ['0ddd46d3-ef30-45a1-9d01-f4e186fe81b7', '094baf20-eab1-4f25-97ab-6cde0d5ed706'],
  },
  90: {
    begin: ['2385115f-2f5f-4c93-bd95-2dc06e53a7cd', '9d25a7fe-e326-48e2-845c-8dcff700bda1'],
    end: ['1b2859ef-2312-4925-ab33-3a8fbb561496', 'dc209abc-d7d3-48a5-96d2-fc0d535dc13d'],
  },
  95: {
    begin: ['ff9aaf3c-efe5-4b6c-bfa1-72824dedb3fd', 'd9e252f7-6f22-4ab2-bf5b-1994bbf9bb3f'],
    end: ['32cf793d-5a55-47fb-8d8b-2c68e6d0b358', '4e198c0c-3823-410a-8f71-b7c0c72d0cef'],
  },
  100: {
    begin: ['f1fa5ad3-0a60-4deb-acfa-5505f43e3f7e', 'd2372bfc-c3c1-42d9-b20a-30723590f004'],
    end: ['69e5fafe-7a1d-4400-86b6-ac8dc9ff7e40', '0e5aebd9-36fc-474d-9a0b-1bf8fcb5f6ee'],
  },
  110: {
    begin: ['c24339cc-a39b-4d5c-afca-1fe59c056fe5', 'cf1751d2-465f-42ac-9a74-d1533e7be597'],
    end: ['1a152500-9d91-4c00-bc1b-5eee181d87ad', 'ece19a53-6219-4479-8166-3186f4a6f4a5'],
  },
  120: {
    begin: ['3cf3022b-6f9c-4c39-908a-ac7adc011957', '70c537ce-ba8a-4bcd-99d6-5f190a519425'],
    end: ['6eca8213-210e-4454-99bb-d1ba4992375b', '02a37606-fdbd-4451-9e01-152d0f527934'],
  },
  125: { begin: ['28338fd8-0da8-4070-b5ac-e5caaf4890f4'], end: ['77089245-ce0d-47cc-a777-e874230b8b02'] },
  130: { begin: ['0f58cadc-ab7e-48aa-b3d9-324dcba6a715'], end: ['5ca12097-66fe-4ed8-9bad-a904f8850c93'] },
  135: { begin: ['23f663f5-833e-4d7a-9fcb-a590b545e1e6'], end: ['457127fd-2118-4a0a-838e-9372a3bc6c60'] },
  140: { begin: ['5f2d9b33-76e8-4902-919f-2ba12e9cdd54'], end: ['4af52fc9-84bd-446e-8602-0a9eb14a1d73'] },
  145: { begin: ['a46845c8-2e0b-40f4-8576-6bedcf29845b'], end: ['a4940a78-067d-4661-b164-77bae78aaed3'] },
  150: { begin: ['e96d634c-3c64-4192-a82a-ea0dcb92549a'], end: ['d3438f12-d819-47f1-a5ff-250ff03d7ca8'] },
  155: { begin: ['355eb398-6ed8-43ed-9c2f-2c48ad7258a1'], end: ['48d8e73e-b014-4ba0-9eee-148c6c616145'] },
  160: { begin: ['bd5deeb1-42df-46dc-91d7-1e484bc20740'], end: ['a865eefd-fff5-489b-ab62-09277a7b1f3d'] },
  165: { begin: ['4609db70-9824-42a0-b26d-feae1005b3a0'], end: ['fc3e840b-9d60-4b2c-8eaf-534222840767'] },
  170: { begin: ['c355f7ad-b6ec-426c-b35a-6412d226586e'], end: ['9290c6f8-ce80-41dc-9287-a121f7d131cc'] },
  175: { begin: ['fbbd61da-7a9e-40bf-b0c6-1a9cbc3ff1df'], end: ['8989e2e7-c5c9-4647-b524-e2bc84e93a38'] },
  180: { begin: ['85a6179e-39eb-4890-88e7-3971eb0c28e0'], end: ['7eb9d828-084c-4255-94e1-a83cb7a79fae'] },
}

/**
 * Each id becomes a key of its own, so both begin signs of 50 lead to equal entries: '53cb2146-…'
 * gives value "50", label "Speed Limit 50" and isEnd false, while 'db0f1e9c-…' gives "50", "End
 * Speed Limit 50" and true. The table's number keys come out of `Object.entries` as strings, which
 * is why `value` is text and can be joined into a name as it is. An id must stand in the table
 * only once: a Map keeps the last entry for a key, so a second place would silently replace the
 * first.
 */
export const SPEED_ICONS: ReadonlyMap<string, SpeedIcon> = new Map(
  Object.entries(LIMIT_SIGNS).flatMap(([value, { begin, end }]): [string, SpeedIcon][] => [
    ...begin.map((id): [string, SpeedIcon] => [id, { value, label: `Speed Limit ${value}`, isEnd: false }]),
    ...end.map((id): [string, SpeedIcon] => [id, { value, label: `End Speed Limit ${value}`, isEnd: true }]),
  ]),
)
