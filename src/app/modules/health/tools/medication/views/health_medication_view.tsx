import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Tabs } from '@/app/core/widgets/tabs';
import cards from '../../cards.module.css';
import { HealthMedicationController, medicationTabs } from '../controllers/health_medication_controller';
import { CurrentMedicines } from '../widgets/current_medicines';
import { MedicationFormPage } from '../widgets/medication_form_page';
import { MedicationHistory } from '../widgets/medication_history';

const pages = [CurrentMedicines, MedicationFormPage, MedicationHistory];

export const HealthMedicationView = observer(function HealthMedicationView() {
  const { currentTab, changeTab } = useController(HealthMedicationController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title="用药记录" />
      <Tabs words={medicationTabs} chosen={currentTab} onChoose={changeTab}>
        {(shown) => {
          const Page = pages[shown] ?? CurrentMedicines;
          return <Page />;
        }}
      </Tabs>
    </div>
  );
});
