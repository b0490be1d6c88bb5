import type { SvgIconComponent } from '@mui/icons-material';
import BadgeRounded from '@mui/icons-material/BadgeRounded';
import CakeRounded from '@mui/icons-material/CakeRounded';
import ConfirmationNumberRounded from '@mui/icons-material/ConfirmationNumberRounded';
import FlagRounded from '@mui/icons-material/FlagRounded';
import GroupsRounded from '@mui/icons-material/GroupsRounded';
import InfoRounded from '@mui/icons-material/InfoRounded';
import LocationCityRounded from '@mui/icons-material/LocationCityRounded';
import MemoryRounded from '@mui/icons-material/MemoryRounded';
import PersonRounded from '@mui/icons-material/PersonRounded';
import PublicRounded from '@mui/icons-material/PublicRounded';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { Participant } from '../../../domain/generated/records';
import type { BibRegistration } from '../../../domain/results/screensSnapshot';
import { kioskFieldsOf, type ScreenColumn } from '../../../domain/contracts/screenOptions';
import { Flag } from '../../parts/Flag';
import type { ScreenEntryProps } from '../../screenEntry';
import { KioskFrame } from '../KioskFrame';
import { BibAndName, BibMatchPicker, GenderChip, KioskChip, useGenderStyle } from '../kioskParts';
import { joinTexts } from '../kioskModel';
import { readKioskFieldValue } from './bibCheckModel';
import { useBibCheck } from './useBibCheck';

const FIELD_ICONS: Record<Exclude<ScreenColumn, 'gender'>, SvgIconComponent> = {
  bib: ConfirmationNumberRounded,
  name: PersonRounded,
  lastname: BadgeRounded,
  race: FlagRounded,
  age_group: CakeRounded,
  team: GroupsRounded,
  club: GroupsRounded,
  city: LocationCityRounded,
  country: PublicRounded,
  chip: MemoryRounded,
  status: InfoRounded,
};

export function ScreenBibCheck(entry: ScreenEntryProps) {
  const { t } = useTranslation();
  const { input, isBusy, search, clear, participant, alike, show, races, gender_mapping } =
    useBibCheck(entry);
  return (
    <KioskFrame
      entry={{ ...entry, snapshotEvent: { gender_mapping } }}
      name="bib-check"
      title={t('Bib Check')}
      subtitle={t('Enter a bib number to instantly check participant registration data.')}
      hint={t('Type a bib number and tap Search to display registration details.')}
      lookup={{
        heading: t('Registration lookup'),
        fieldName: 'bib-lookup',
        input,
        isBusy,
        isDisabled: !entry.eventToken,
        onSearch: () => void search(),
        onClear: clear,
        onClearKey: () => input.type(''),
      }}
      found={participant}
    >
      {participant && (
        <ParticipantCard participant={participant} races={races} fields={entry.screenConfig.kiosk_fields}>
          <BibMatchPicker
            title={t('Participants found for this bib')}
            found={alike}
            shown={participant}
            onShow={show}
          >
            {({ bib, name, lastname }) => (
              <span className="one-line">
                #{bib} · {joinTexts(name, lastname)}
              </span>
            )}
          </BibMatchPicker>
        </ParticipantCard>
      )}
    </KioskFrame>
  );
}

interface ParticipantCardProps {
  participant: Participant;
  races: BibRegistration['races'];
  fields: readonly string[] | null | undefined;
  children: ReactNode;
}

function ParticipantCard({ participant, races, fields, children }: ParticipantCardProps) {
  const { t } = useTranslation();
  const gender = useGenderStyle(participant.gender);
  const tiles = kioskFieldsOf(fields).map(({ value: field, label }) => ({
    field,
    label,
    text: readKioskFieldValue(field, participant, races),
  }));
  const shown = (wanted: ScreenColumn) => tiles.find(({ field }) => field === wanted)?.text;

  return (
    <div>
      <BibAndName person={participant} />
      <div className="chips">
        <KioskChip icon={FlagRounded} text={shown('race')} />
        <GenderChip gender={shown('gender')} />
      </div>
      {children}
      <dl className="kiosk-tiles">
        {tiles.map(({ field, label, text }) => {
          const Icon = field === 'gender' ? gender.icon : FIELD_ICONS[field];
          return (
            <div key={field} className="kiosk-field panel">
              <Icon style={field === 'gender' ? { color: gender.color } : undefined} />
              <div>
                <dt className="caption">{t(label)}</dt>
                <dd className="one-line">
                  {field === 'country' && <Flag country={text} />}
                  {text || '---'}
                </dd>
              </div>
            </div>
          );
        })}
      </dl>
    </div>
  );
}
