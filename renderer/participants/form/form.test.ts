import { describe, expect, it } from 'vitest';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import { entriesForText } from './codeEntries';
import { normalizeEmailInput, normalizePhoneInput } from './contactFields';
import { COUNTRY_LIST } from './countries';
import { buildGroupMembershipPatch, changedSelection, lacksPrimaryGroup } from './groupEntries';
import { resolveCountryCode } from './resolveCountryCode';

describe('country codes', () => {
  it.each([
    ['es', 'ES'],
    ['ESP', 'ES'],
    [' spain ', 'ES'],
    ['u.s.a.', 'US'],
    ['cote divoire', 'CI'],
    ['Ivory Coast', 'CI'],
    ['Bosnia & Herzegovina', 'BA'],
    ['POR', 'PT'],
    ['Congo', 'Congo'],
    ['N/A', 'N/A'],
    ['Narnia ', 'Narnia'],
    [' ', null],
    [null, null],
  ])('resolves the country "%s" to %s', (text, code) => expect(resolveCountryCode(text)).toBe(code));

  it('lists each country once', () => {
    expect(COUNTRY_LIST).toHaveLength(249);
    expect(new Set(COUNTRY_LIST.map(({ code }) => code)).size).toBe(249);
  });
});

describe('contact fields', () => {
  it.each([
    [' ana@example.org ', true, true],
    ['ana@example', false, false],
    ['a@b@c.org', false, false],
    ['', true, false],
  ])('normalizes the email "%s" (valid: %s, changed: %s)', (text, isValid, changed) => {
    expect(normalizeEmailInput(text)).toMatchObject({ isValid, changed });
  });

  it.each([
    ['34 600 111 222', '+34600111222', true],
    ['+34 (600) 111-222', '+34600111222', true],
    ['600111222', '600111222', false],
    ['06001112223', '06001112223', false],
    ['', '', true],
  ])('normalizes the phone number "%s" to "%s"', (text, normalized, isValid) => {
    expect(normalizePhoneInput(text)).toMatchObject({ normalized, isValid });
  });
});

describe('genders', () => {
  const mapping = { value_for_male: 'm, male, hombre', value_for_female: 'f, female, m, kadın' };
  it.each([
    ['Hombre ', 'M', true, false],
    ['m', 'M', true, true],
    ['female', 'F', false, true],
    ['KADIN', 'F', false, true],
    ['x', 'x', false, false],
  ])('maps the gender "%s" to "%s"', (gender, mappedValue, isMale, isFemale) => {
    expect(mapGenderValue(mapping, gender)).toEqual({ mappedValue, isMale, isFemale });
  });
});

describe('groups of a participant', () => {
  const a = { label: 'A' };
  const b = { label: 'B' };

  it('requires the operator to choose a primary group only if there are several groups', () => {
    expect(changedSelection([' Typed '], null)).toEqual({
      groups: [{ code: 'Typed', label: 'Typed' }],
      primary: { code: 'Typed', label: 'Typed' },
    });
    expect(changedSelection([a, b, 'A', ' '], null).groups).toHaveLength(2);
    expect(lacksPrimaryGroup(changedSelection([a, b], null))).toBe(true);
    expect(changedSelection([b, { label: 'C' }], a).primary).toBeNull();
    expect(lacksPrimaryGroup(changedSelection([a, b], b))).toBe(false);
    expect(lacksPrimaryGroup({ groups: [], primary: null })).toBe(false);
  });

  it('does not send a list of groups if the participant has only a primary group', () => {
    expect(buildGroupMembershipPatch({ group_id: 'A' }, [a], a)).toEqual({ group_id: 'A' });
    expect(buildGroupMembershipPatch({ group_id: 'A' }, [a, b], a)).toEqual({
      group_id: 'A',
      group_ids: ['A', 'B'],
    });
    expect(buildGroupMembershipPatch(null, [], null)).toEqual({ group_id: null, group_ids: [] });
  });
});

it.each([
  ['Run', true, ['Run', 'City Runners']],
  ['Run', true, ['Run'], 'City Runners'],
  ['M4', true, ['M4', 'M40']],
  ['city runners', true, ['City Runners']],
  ['M40', true, ['M40']],
  ['Run', false, ['City Runners']],
  ['Run', false, ['City Runners'], 'City Runners'],
  ['malaga', true, ['Málaga', 'malaga']],
])(
  'suggests exact matches first, then the new name, then partial matches: "%s"',
  (typed, allowsNew, codes, chosenCode = '') => {
    const entries = [
      { code: 'City Runners', label: 'City Runners' },
      { code: 'M40', label: 'M40 Masters' },
      { code: 'Málaga', label: 'Málaga' },
    ];
    const chosen = entries.find(({ code }) => code === chosenCode) ?? null;
    expect(entriesForText(entries, typed, { allowsNew, chosen }).map(({ code }) => code)).toEqual(codes);
  },
);
