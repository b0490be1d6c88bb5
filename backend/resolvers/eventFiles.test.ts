/*
 * Tests the export of an event to a compressed tar file and its import as a second event, run
 * against a test backend with real files in its data folder. Most tests build a race day or an
 * example event, save extra records straight into the store, export, import, and then compare the
 * two events. Tokens must be new in the copy while the references between records, the results and
 * equal-looking ordinary values survive. Unreadable, oversized or misnamed files must end in a
 * refusal.
 */
import { execFileSync } from 'node:child_process';
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { gunzipSync, gzipSync } from 'node:zlib';
import { expect, test, vi } from 'vitest';
import { createExampleEvent } from '../exampleEvent';
import { unpackEventArchive } from '../storage/eventArchive';
import type { EventStore } from '../storage/eventStore';
import { RECORD_KEYS, type RecordKind } from '../storage/records';
import { newToken } from '../storage/timingDatabase';
import { packFile } from '../storage/tarFiles';
import { packedArchive } from '../testing/packedArchive';
import { at, CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend } from '../testing/testBackend';

test('refuses a compressed file that would fill the memory', async () => {
  // The repeated text is not valid JSON, so a null result alone could also come from a failed
  // parse. The spy shows that only the manifest was parsed and that the 27,000,000 characters of
  // event.json were turned down before that step.
  const parse = vi.spyOn(JSON, 'parse');
  const manifest = '{"format":"tvk-event","version":2}';
  const files = { 'manifest.json': manifest, 'event.json': '[],'.repeat(9_000_000) };
  expect(await unpackEventArchive(packedArchive(files))).toBeNull();
  expect(parse.mock.calls).toEqual([[manifest]]);
  parse.mockRestore();
});

test('imports an event that is split into several files', async () => {
  const backend = await startTestBackend();
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  await day.read('E1 S 10:00:05', 'E1 F 10:40:00');
  const [start] = day.store.passings.values();
  const passing_token = (index: number) => String(Number(start!.passing_token) + 10 + index);
  // Each added passing is counted as its mirror image: index 0 points to index 20,009 and index
  // 20,009 points back to 0. With the list split over several files, such references lead from one
  // file into another, so tokens have to be replaced consistently across all of them.
  const passings = Array.from({ length: 20_010 }, (_, index) => ({
    ...{ ...start!, chip: `X${index}`, bib: null, participant_token: null, status: 'ORPHAN' as const },
    passing_token: passing_token(index),
    counted_as: passing_token(20_009 - index),
  }));
  day.store.save({ put: { passings } });

  const file_path = join(backend.dataFolder, 'copy.tar.gz');
  await day.call('ExportEventToFile', { file_path });
  const { event_token, counts } = await backend.call('ImportEventFromFile', { file_path });
  expect(counts).toMatchObject({ participants: 1, passings: 20_012 });
  // The two real readings come first, so index 2 is the first added passing, X0, and the last
  // entry is X20009. Their tokens are new after the import, so the check compares them with each
  // other and not with the exported values.
  const imported = [...backend.backend.database.openEvent(event_token!)!.passings.values()];
  expect(imported).toHaveLength(20_012);
  expect([imported[2], imported.at(-1)]).toMatchObject([
    { chip: 'X0', counted_as: imported.at(-1)!.passing_token },
    { chip: 'X20009', counted_as: imported[2]!.passing_token },
  ]);

  // The manifest is the same valid one as in the first test, so the refusal has to come from the
  // rest of the archive, where passings-2.json stands without a passings-1.json.
  const invalid = {
    'manifest.json': '{"format":"tvk-event","version":2}',
    'event.json': '{"event":{"event_token":"E"},"lists":{}}',
    'passings-2.json': '[{"passing_token":"1"}]',
  };
  writeFileSync(file_path, packedArchive(invalid));
  await expect(backend.call('ImportEventFromFile', { file_path })).rejects.toThrow('not an exported event');
  await backend.stop();
});

/**
 * Puts the event and each kind of record into one string that can be searched for tokens. The maps
 * are spread into arrays first because JSON.stringify would write a Map as an empty object.
 */
const allRecordsOf = (store: EventStore) =>
  JSON.stringify([
    store.event,
    ...(Object.keys(RECORD_KEYS) as RecordKind[]).map((kind) => [...store[kind].values()]),
  ]);

test('an imported participant keeps the status "not started" until a new reading arrives', async () => {
  const backend = await startTestBackend();
  const people = ['1', '2'].map((bib) => ({ bib, participant_token: `runner-${bib}` }));
  const day = await createRaceDay(backend, CLASSICAL, people);
  await day.read('E1 S 10:00:05', 'E2 S 10:00:06');
  const new_status = { status: 'NOT_STARTED', status_reason: null };
  await day.call('ChangeParticipantsStatus', { participants_tokens: ['runner-1'], new_status });
  const passing_tokens = [day.tokenOf('10:00:06')];
  await day.call('DeletePassings', { participant_token: 'runner-2', passing_tokens });

  const file_path = join(backend.dataFolder, 'copy.tar.gz');
  await day.call('ExportEventToFile', { file_path });
  const event_token = (await backend.call('ImportEventFromFile', { file_path })).event_token!;
  // Adds the readings one after another and then asks for the status. Calls build on each other,
  // since they all add to the same imported event.
  const statusAfter = async (...times: string[]) => {
    const passings = times.map((time) => ({ bib: '1', timestamp: at(time) }));
    for (const passing of passings) await backend.call('AddFloatingPassingV2', { event_token, passing });
    return (await backend.call('GetParticipantInfo', { event_token, bib: '1' })).status;
  };
  // 09:59:00 lies before the reading of 10:00:05 that runner-1 already had, and the manual status
  // stays. 10:20:00 lies after it and puts the runner back in the race.
  expect(await statusAfter('09:59:00')).toBe('NOT_STARTED');
  expect(await statusAfter('10:20:00')).toBe('IN_RACE');
  await backend.stop();
});

test('an imported event has the same results as the exported event', async () => {
  const backend = await startTestBackend();
  await createExampleEvent(backend.backend, 'COMPANY1');
  const company = { company_api_token: 'COMPANY1' };
  const [{ event_token }] = (await backend.call('GetCompanyEvents', company)) as [{ event_token: string }];
  const file_path = join(backend.dataFolder, 'copy.tar.gz');
  // Looks the store up on each call, so calls made after the restart below do not hold on to a
  // store opened before it.
  const storeOf = (event: string) => backend.backend.database.openEvent(event)!;
  const race_tokens = [...storeOf(event_token).races.keys()];
  // These records refer to races in different shapes: a plain list of tokens in screens and age
  // groups, and a raceToken nested inside a rule in the team cup. The token search further down
  // covers them all.
  storeOf(event_token).save({
    put: {
      screens: [{ screen_token: newToken(), race_tokens }],
      teamCups: [{ id: newToken(), raceRules: [{ raceToken: race_tokens[0]! }] }],
      ageGroups: [{ code: 'Juniors', races: race_tokens }],
    },
  });
  const passing_tokens = [...storeOf(event_token).passings.keys()].slice(0, 2);
  expect(await backend.call('ReprocessPassingsV2', { event_token, passing_tokens })).toBe('SUCCESS');

  const exported = await backend.call('ExportEventToFile', {
    event_token,
    file_path,
    new_event_name: 'Copy',
  });
  expect(exported.path).toBe(file_path);
  expect(JSON.parse(exported.manifest!)).toMatchObject({ event_name: 'Copy', counts: { participants: 72 } });
  expect(readdirSync(backend.dataFolder)).not.toContain('copy.tar.gz.tmp');
  // The system's own tar program must be able to list the file. The exact text also fixes the
  // order, manifest first, and shows that an event of this size has no separate passings file.
  expect(execFileSync('tar', ['-tzf', file_path], { encoding: 'utf8' })).toBe('manifest.json\nevent.json\n');

  const imported = await backend.call('ImportEventFromFile', { file_path });
  expect(imported).toMatchObject({ description: 'SUCCESS', warnings: [], counts: { participants: 72 } });
  await backend.restart();
  const names = (await backend.call('GetCompanyEvents', company)).map(({ name }) => name);
  expect(names).toEqual(['Example event', 'Copy']);

  // Separates what must be equal in both events from what must differ. The winner is given by bib
  // because the participant's token changes with the import.
  const summaryOf = async (event: string) => {
    const races = await backend.call('GetRacesList', { event_token: event });
    const winner = { event_token: event, participant_token: races[1]!.checkered_by };
    const passings = await backend.call('GetPassingsFeed', { event_token: event });
    return {
      winner: (await backend.call('GetParticipantInfo', winner)).bib,
      passings: passings.map((passing) => [
        passing.bib,
        passing.status,
        passing.race_name,
        passing.race_time_millis,
      ]),
      tokens: new Set([
        event,
        ...passings.map(({ passing_token }) => passing_token),
        ...races.map((race) => race.race_token),
      ]),
    };
  };
  const original = await summaryOf(event_token);
  const copy = await summaryOf(imported.event_token!);
  expect([copy.winner, copy.passings]).toEqual([original.winner, original.passings]);
  expect([...copy.tokens].filter((token) => original.tokens.has(token))).toEqual([]);
  // Collects quoted values of 32 word characters or 16 digits, except those directly after
  // "race_checkpoint_id". The quotes stay part of each match, so the search in the copy finds
  // whole values and not pieces of longer ones.
  const ownTokens = allRecordsOf(storeOf(event_token)).match(/(?<!"race_checkpoint_id":)"(\w{32}|\d{16})"/g);
  const copied = allRecordsOf(storeOf(imported.event_token!));
  expect(ownTokens!.filter((token) => copied.includes(token))).toEqual([]);

  writeFileSync(file_path, 'something else');
  await expect(backend.call('ImportEventFromFile', { file_path })).rejects.toThrow('not an exported event');
  const damaged = packFile('manifest.json', '');
  // In a tar header the size field starts at byte 124 and is written in octal, so this entry
  // claims a size of minus 1,024 bytes. Reading it must end in a refusal and not in a step
  // backwards through the data.
  damaged.write('-0000002000', 124, 'latin1');
  writeFileSync(file_path, gzipSync(damaged));
  await expect(backend.call('ImportEventFromFile', { file_path })).rejects.toThrow('not an exported event');
  await expect(backend.call('ImportEventFromFile', { file_path: '/none.tar.gz' })).rejects.toThrow(
    'was not found',
  );
  await expect(
    backend.call('ExportEventToFile', { event_token, file_path: join(backend.dataFolder, 'notes.txt') }),
  ).rejects.toThrow('.tar.gz');
  // A folder with a valid ending passes the path check, so the failure comes from the writing
  // itself. The temporary file must be gone afterwards as well.
  const folder = join(backend.dataFolder, 'folder.tar.gz');
  mkdirSync(folder);
  await expect(backend.call('ExportEventToFile', { event_token, file_path: folder })).rejects.toThrow(
    'could not be used',
  );
  expect(readdirSync(backend.dataFolder)).not.toContain('folder.tar.gz.tmp');
  await backend.stop();
});

test('an import replaces tokens, but keeps other fields that have the same value as a token', async () => {
  const backend = await startTestBackend();
  const { company_api_token } = backend.backend.accounts.stored!;
  // The token of the finish is "F", and so is the participant's gender.
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1', participant_token: 'P', gender: 'F' }]);
  await day.read('E1 S 10:00:05', 'E1 F 10:40:00');
  // The chip gets the same value as the token of the finish passing. The import has to replace one
  // and leave the other, so it must go by field and not by value.
  const chip = day.tokenOf('10:40:00');
  // The company's token appears in two fields and again inside the JSON text of raw_payload. The
  // search through the unpacked archive below covers all three places.
  const action = { source_action_id: 'A', company_api_token, token_session: company_api_token };
  day.store.save({
    put: {
      participants: [{ ...day.store.participants.get('P')!, chip }],
      pexlaActions: [{ ...action, raw_payload: JSON.stringify(action), participant_token: 'P' }],
    },
  });

  const file_path = join(backend.dataFolder, 'copy.tar.gz');
  await day.call('ExportEventToFile', { file_path });
  expect(gunzipSync(readFileSync(file_path)).toString()).not.toContain(company_api_token);

  const event_token = (await backend.call('ImportEventFromFile', { file_path })).event_token!;
  const imported = await backend.call('GetParticipantInfo', { event_token, bib: '1' });
  expect(imported).toMatchObject({ gender: 'F', chip, status: 'FINISH' });
  const [storedAction] = await backend.call('GetPexlaActionsFeed', { event_token });
  expect(storedAction!.participant_token).toBe(imported.participant_token);
  await backend.stop();
});
