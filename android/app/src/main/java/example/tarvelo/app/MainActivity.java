package example.tarvelo.app;

import android.os.Build;
import android.os.Bundle;
import androidx.core.graphics.Insets;
import androidx.core.view.ViewCompat;
import androidx.core.view.WindowInsetsCompat;
import androidx.core.view.WindowInsetsCompat.Type;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    /**
     * From Android 15 on, the system no longer keeps the page clear of its bars and the keyboard.
     * So this adds padding for them, and consumes the insets: otherwise the page would add the same
     * padding again.
     */
    @Override
    protected void onCreate(Bundle savedInstanceState) {
        super.onCreate(savedInstanceState);
        ViewCompat.setOnApplyWindowInsetsListener(findViewById(android.R.id.content), (content, insets) -> {
            if (Build.VERSION.SDK_INT >= 35) {
                Insets room = insets.getInsets(Type.systemBars() | Type.displayCutout() | Type.ime());
                content.setPadding(room.left, room.top, room.right, room.bottom);
            }
            return WindowInsetsCompat.CONSUMED;
        });
    }
}
