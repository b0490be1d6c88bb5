/*
 * Shows an age group assignment report in a dialog, with totals on top and the participants
 * needing attention below. The counts and cell texts come from the report model, so the tiles,
 * tabs and rows follow the same rules for missing data. When something needs attention, a tabbed
 * table lists one issue category at a time; otherwise a success message takes its place.
 * Activating a row passes its entry up through the dialog, which reports it and then closes.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Paper from '@mui/material/Paper';
import Stack from '@mui/material/Stack';
import Tab from '@mui/material/Tab';
import Table from '@mui/material/Table';
import TableBody from '@mui/material/TableBody';
import TableCell from '@mui/material/TableCell';
import TableContainer from '@mui/material/TableContainer';
import TableHead from '@mui/material/TableHead';
import TableRow from '@mui/material/TableRow';
import Tabs from '@mui/material/Tabs';
import Typography from '@mui/material/Typography';
import { useState, type KeyboardEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { pageLocale } from '../../domain/formats/pageLocale';
import type { AgeGroupIssue, AgeGroupReport, AgeGroupReportEntry } from '../../domain/rules/ageGroupReport';
import { PlainDialog } from '../../ui/dialogs/PlainDialog';
import {
  AGE_GROUP_REPORT_ISSUES,
  countReportItems,
  describeAgeGroupIssue,
  firstIssueOf,
  formatAgesByReference,
  formatReportDate,
  formatReportParticipant,
  reportCounts,
} from './ageGroupReportModel';

/** Per table. If an event has no birth dates, thousands of participants would be listed. */
const MAX_LISTED = 200;

interface ReportProps {
  report: AgeGroupReport;
  /**
   * Receives the entry exactly as it stands in the report. The table offers this only for entries
   * that have a participant_token.
   */
  onOpenParticipant: (entry: AgeGroupReportEntry) => void;
}

export function AgeGroupReportDialog({
  report,
  onOpenParticipant,
  onClose,
}: ReportProps & { onClose: () => void }) {
  const { t } = useTranslation();
  const counts = reportCounts(report);
  // Wraps the caller's callback so that each way of opening a row also closes the dialog. The
  // callback runs first, while the dialog is still mounted.
  const openParticipant = (entry: AgeGroupReportEntry) => {
    onOpenParticipant(entry);
    onClose();
  };
  // The issue table is mounted only when needAttention is above zero. That number is the sum of
  // the category counts, so at least one tab then has something to show.
  return (
    <PlainDialog title={t('Age groups assignment report')} width={880} onClose={onClose}>
      <Stack spacing={2}>
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {`${t('Season date')}: ${formatReportDate(report.meta?.season_date)} · ${t('Event date')}: ${formatReportDate(report.meta?.event_start_date)}`}
        </Typography>
        <Stack direction="row" spacing={1}>
          <ReportTile label={t('Scanned')} count={counts.scanned} />
          <ReportTile label={t('Assigned')} count={counts.assigned} tone="success" />
          <ReportTile label={t('Changed')} count={counts.changed} tone="info" />
          <ReportTile label={t('Already correct')} count={counts.unchanged} />
          <ReportTile
            label={t('Needs attention')}
            count={counts.needAttention}
            tone={counts.needAttention > 0 ? 'warning' : 'success'}
          />
        </Stack>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.75 }}>
          {counts.byAgeGroup.map(([code, count]) => (
            <Chip key={code} size="small" label={`${code}: ${count}`} />
          ))}
          {counts.yearsCorrected > 0 && (
            <Chip
              size="small"
              variant="outlined"
              color="info"
              label={t('{{count}} birth years corrected', { count: counts.yearsCorrected })}
            />
          )}
        </Box>
        {counts.needAttention > 0 ? (
          <ReportIssues report={report} onOpenParticipant={openParticipant} />
        ) : (
          <Alert severity="success">
            {t('Every participant with sufficient data matched one age group.')}
          </Alert>
        )}
      </Stack>
    </PlainDialog>
  );
}

function ReportTile({
  label,
  count,
  tone,
}: {
  label: string;
  count: number;
  /**
   * Names a palette entry, and the main shade of it is used.
   */
  tone?: 'success' | 'info' | 'warning';
}) {
  // Without a tone this is undefined, and both border and figure keep their default colors. A tone
  // of 'info' gives 'info.main'.
  const color = tone && `${tone}.main`;
  return (
    <Paper
      variant="outlined"
      sx={{ flex: 1, minWidth: 110, px: 1.5, py: 1, borderColor: color, bgcolor: 'transparent' }}
    >
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>
        {label}
      </Typography>
      <Typography variant="h5" component="p" sx={{ color, fontWeight: 700 }}>
        {count.toLocaleString(pageLocale())}
      </Typography>
    </Paper>
  );
}

function ReportIssues({ report, onOpenParticipant }: ReportProps) {
  const { t } = useTranslation();
  // The initializer runs once per mount and picks the first category that has items. Later changes
  // of the report do not move the operator away from the chosen tab.
  const [issue, setIssue] = useState(() => firstIssueOf(report));
  // The list can be absent even when the summary gives a count for the category, so an empty array
  // stands in for it.
  const entries = report[issue]?.slice(0, MAX_LISTED) ?? [];
  // The same function fills the tab chips, so a chip and the remainder line below the table agree
  // on the total.
  const total = countReportItems(report, issue);
  // With 1500 items in the summary and 200 rows listed, this is 1300 and the last row announces
  // 1300 more. A summary below the list length makes it negative, which the check for count > 0
  // hides.
  const count = total - entries.length;
  // The length also sets the colSpan of the closing row. A new column needs a heading here and a
  // cell at the same position in IssueRow. The texts serve as React keys, so they must differ from
  // each other.
  const heads = [t('Participant'), t('DOB'), t('Calculated ages'), t('Explanation'), t('Retained')];

  return (
    <Paper variant="outlined" sx={{ bgcolor: 'background.default' }}>
      <Tabs
        value={issue}
        aria-label={t('Assignment issue categories')}
        onChange={(_event, chosen: AgeGroupIssue) => setIssue(chosen)}
      >
        {AGE_GROUP_REPORT_ISSUES.map(({ key, label, description }) => (
          <Tab
            key={key}
            value={key}
            label={t(label)}
            aria-label={`${t(description)} (${countReportItems(report, key)})`}
            icon={<Chip size="small" label={countReportItems(report, key)} />}
            iconPosition="end"
            sx={{ minHeight: 48 }}
          />
        ))}
      </Tabs>
      <TableContainer sx={{ maxHeight: 330 }}>
        <Table stickyHeader size="small">
          <TableHead>
            <TableRow>
              {heads.map((head) => (
                <TableCell key={head}>{head}</TableCell>
              ))}
            </TableRow>
          </TableHead>
          <TableBody>
            {entries.map((entry, index) => (
              <IssueRow key={index} entry={entry} onOpen={() => onOpenParticipant(entry)} />
            ))}
            {(total === 0 || count > 0) && (
              <TableRow>
                <TableCell colSpan={heads.length} sx={{ color: 'text.secondary', textAlign: 'center' }}>
                  {total === 0
                    ? t('No participants in this category')
                    : t('And {{count}} more participants', { count })}
                </TableCell>
              </TableRow>
            )}
          </TableBody>
        </Table>
      </TableContainer>
    </Paper>
  );
}

/**
 * Keeps dates and ages on one line, leaving the wrapping to the participant and explanation
 * columns.
 */
const oneLine = { whiteSpace: 'nowrap' } as const;

/**
 * Renders one participant, as a button-like row if the entry can be opened and as plain text
 * otherwise. The same text fills the first cell and the accessible label.
 */
function IssueRow({ entry, onOpen }: { entry: AgeGroupReportEntry; onOpen: () => void }) {
  const { t } = useTranslation();
  const participant = formatReportParticipant(entry);
  // Without a token this is an empty value, and spreading it adds no props. Such a row gets no
  // hover effect, no tab stop and no handlers.
  const opener = entry.participant_token && {
    hover: true,
    tabIndex: 0,
    'aria-label': t('Open participant: {{participant}}', { participant }),
    onClick: onOpen,
    onKeyDown: (event: KeyboardEvent) => {
      // A table row has no keyboard activation of its own, so Enter and Space are handled here.
      // Other keys, such as Tab, keep their normal effect.
      if (event.key !== 'Enter' && event.key !== ' ') return;
      // Space would otherwise scroll the table.
      event.preventDefault();
      onOpen();
    },
    style: { cursor: 'pointer' },
  };
  return (
    <TableRow {...opener}>
      <TableCell>{participant}</TableCell>
      <TableCell style={oneLine}>{formatReportDate(entry.dob)}</TableCell>
      <TableCell style={oneLine}>{formatAgesByReference(entry, t)}</TableCell>
      <TableCell>{describeAgeGroupIssue(entry, t)}</TableCell>
      <TableCell>{entry.retained_age_group || '—'}</TableCell>
    </TableRow>
  );
}
