import type { SvgIconComponent } from '@mui/icons-material';
import ConfirmationNumberRounded from '@mui/icons-material/ConfirmationNumberRounded';
import FemaleRounded from '@mui/icons-material/FemaleRounded';
import MaleRounded from '@mui/icons-material/MaleRounded';
import PersonRounded from '@mui/icons-material/PersonRounded';
import WcRounded from '@mui/icons-material/WcRounded';
import { alpha, useTheme } from '@mui/material/styles';
import { use, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import { getParticipantGenderColor } from '../../grids/columns/colors';
import { GenderMappingContext } from '../parts/genderMappingContext';
import { joinTexts } from './kioskModel';

type Text = string | null | undefined;

export function useGenderStyle(gender: Text) {
  const mapping = use(GenderMappingContext);
  const theme = useTheme();
  const { isFemale, isMale } = mapGenderValue(mapping, gender);
  return {
    icon: isFemale ? FemaleRounded : isMale ? MaleRounded : WcRounded,
    color: getParticipantGenderColor(mapping, { gender }, theme, theme.palette.genderColors.male),
  };
}

export function KioskChip({
  text,
  icon: Icon,
  color,
}: {
  text: Text;
  icon?: SvgIconComponent;
  color?: string;
}) {
  if (!text?.trim()) return null;
  return (
    <span className="chip" style={color ? { color, background: alpha(color, 0.16) } : undefined}>
      {Icon && <Icon />}
      <span className="one-line">{text}</span>
    </span>
  );
}

export function GenderChip({ gender }: { gender: Text }) {
  return <KioskChip text={gender} {...useGenderStyle(gender)} />;
}

export function BibAndName({ person }: { person: { bib?: Text; name?: Text; lastname?: Text } }) {
  const { t } = useTranslation();
  return (
    <div className="kiosk-person">
      <b className="figures">
        <ConfirmationNumberRounded />#{person.bib?.trim() || '---'}
      </b>
      <h2>
        <PersonRounded />
        {joinTexts(person.name, person.lastname) || t('Participant')}
      </h2>
    </div>
  );
}

interface FoundForBibProps<Found> {
  title: string;
  found: readonly Found[];
  shown: Found;
  onShow: (match: Found) => void;
  children: (match: Found) => ReactNode;
}

/** If several entries match the typed bib, lets participants pick theirs. Otherwise renders nothing. */
export function BibMatchPicker<Found>({ title, found, shown, onShow, children }: FoundForBibProps<Found>) {
  if (found.length < 2) return null;
  return (
    <>
      <h3 className="caption">{title}</h3>
      <div className="kiosk-tiles">
        {found.map((each, index) => (
          <button
            key={index}
            className="big-button found-for-bib"
            aria-pressed={each === shown}
            onClick={() => onShow(each)}
          >
            {children(each)}
          </button>
        ))}
      </div>
    </>
  );
}
