import FemaleIcon from '@mui/icons-material/Female';
import MaleIcon from '@mui/icons-material/Male';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { mapGenderValue } from '../../domain/rules/genderMapping';

/** Highlights the gender that the event's mapping assigns to the typed text. */
export function GenderIcons({ gender }: { gender: string }) {
  const { eventConfig } = useAppConfiguration();
  const { isMale, isFemale } = mapGenderValue(eventConfig?.gender_mapping, gender);
  return (
    <>
      <FemaleIcon fontSize="small" sx={{ color: isFemale ? 'genderColors.female' : 'text.disabled' }} />
      <MaleIcon fontSize="small" sx={{ color: isMale ? 'genderColors.male' : 'text.disabled' }} />
    </>
  );
}
